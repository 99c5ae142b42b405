const { createHash } = require('node:crypto');
const { dirname } = require('node:path').posix;
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The settings are compiled into the bundle, so builds with other settings must not share cached modules.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('TEJORIX_'));
config.cacheVersion = JSON.stringify(settings.sort());

// The gallery and the measured blank page have routes of their own: the app's first screens stay out of them.
if (process.env.TEJORIX_ROUTES) {
  config.resolver.resolveRequest = (context, name, platform) =>
    name === './firstScreens' ? { type: 'empty' } : context.resolveRequest(context, name, platform);
}

/** What whoever starts with a session sees first. */
const LAYOUTS = 'src/frame/start/signedInLayouts.ts';
const HOME = 'src/routes/(app)/(tabs)/index.tsx';

/**
 * Other screens share most parts of these two, which therefore come in some fifty scripts. One script more holds them
 * all. It is fetched for the layouts; the loader then finds the rest loaded too. Only the browser's first script names
 * it, and that one gets another name itself whenever a part changes.
 */
function joinFirstScreens(artifacts, first) {
  const screens = Object.entries(first.metadata.entryChunks);
  const partsOf = (path) => screens.find(([file]) => file.endsWith(path))?.[1] ?? [];
  const layouts = partsOf(LAYOUTS);
  if (layouts.length === 0) return;

  const parts = new Set([...layouts, ...partsOf(HOME)]);
  const urlsOf = (files) => JSON.stringify([...files].map((file) => `/${file}`));
  const source = [
    ...artifacts.filter(({ filename }) => parts.has(filename)).map((part) => part.source),
    `for(const u of ${urlsOf(parts)})__expo_chunk_completion__.add(new URL(u,document.baseURI).href)`,
  ].join('\n');
  const hash = createHash('md5').update(source).digest('hex');
  const filename = `${dirname(first.filename)}/signedIn-${hash}.js`;
  const ofLayouts = artifacts.find((part) => part.filename === layouts[0]);
  artifacts.push({ ...ofLayouts, filename, originFilename: filename, source });

  if (!first.source.includes(urlsOf(layouts))) throw new Error('The first script does not list the layouts.');
  first.source = first.source.replace(urlsOf(layouts), urlsOf([filename]));
}

/**
 * The browser's first script lists the files of every screen, and most screens share most files: written out, the
 * list grows with the square of the app. Here each file name stands in it once.
 */
function listFilesOnce(script) {
  return script.replace(/"paths":(\{"\d+":\[.*?"\]\})/g, (whole, lists) => {
    const screens = Object.entries(JSON.parse(lists));
    const files = [...new Set(screens.flatMap(([, paths]) => paths))];
    const folder = `${dirname(files[0])}/`;
    const names = files.map((file) => file.slice(folder.length)).join();
    const places = screens.map(([id, paths]) => [Number(id), ...paths.map((path) => files.indexOf(path))]);
    const read = `(f,l)=>Object.fromEntries(l.map(([k,...p])=>[k,p.map(i=>"${folder}"+f[i])]))`;
    const short = `"paths":(${read})("${names}".split(","),${JSON.stringify(places)})`;
    return short.length < whole.length ? short : whole;
  });
}

const { customSerializer } = config.serializer;
config.serializer.customSerializer = async (...input) => {
  const output = await customSerializer(...input);
  // The phone's app is one file, compiled already.
  const first = output?.artifacts?.find(({ metadata }) => metadata?.entryChunks);
  if (!first) return output;
  joinFirstScreens(output.artifacts, first);
  for (const file of output.artifacts) {
    if (file.type === 'js') file.source = listFilesOnce(file.source);
  }
  return output;
};

module.exports = config;
