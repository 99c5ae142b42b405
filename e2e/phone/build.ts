/** Makes a page of the Android export in a folder: `npm run build:phone`. */
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { buildSync } from 'esbuild';
import { getConfig } from 'expo/config';

const [folder = ''] = process.argv.slice(2);
const { bundle, assets } = JSON.parse(readFileSync(join(folder, 'metadata.json'), 'utf8')).fileMetadata
  .android;

// Android's own thread would run the animations. Here they run in JavaScript.
const DRIVER = 'forceNativeDriver || config.useNativeDriver === true';
const app = readFileSync(join(folder, bundle), 'utf8');
if (!app.includes(DRIVER)) throw new Error('React Native chooses the driver of animations in another way.');
writeFileSync(join(folder, 'app.js'), app.replace(DRIVER, 'false'));

// The service tells the kind of a file by its ending.
for (const { path, ext } of assets) copyFileSync(join(folder, path), join(folder, `${path}.${ext}`));

const { exp } = getConfig(resolve(__dirname, '../..'), {
  isPublicConfig: true,
  skipSDKVersionRequirement: true,
});
buildSync({
  entryPoints: [join(__dirname, 'start.ts')],
  outfile: join(folder, 'phone.js'),
  bundle: true,
  format: 'esm',
  define: { APP_CONFIG: JSON.stringify(exp) },
});
copyFileSync(join(__dirname, 'index.html'), join(folder, 'index.html'));
