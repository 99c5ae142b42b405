const { readFileSync } = require('node:fs');
const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The settings are compiled into the bundle, so builds with other settings must not share cached modules.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('TEJORIX_'));
config.cacheVersion = JSON.stringify([
  settings.sort(),
  readFileSync(join(__dirname, 'app.config.ts'), 'utf8'),
]);

// A module runs when it is first used: a start runs only what its first screen needs, not all areas.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: false, inlineRequires: true },
});

module.exports = config;
