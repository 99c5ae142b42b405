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

/**
 * The browser's first script lists the files of every screen, and most screens share most files: written out, the
 * list grows with the square of the app. Here each file name stands in it once.
 */
function listFilesOnce(script) {
  return script.replace(/"paths":(\{"\d+":\[.*?"\]\})/g, (whole, lists) => {
    const files = [...new Set(Object.values(JSON.parse(lists)).flat())];
    const places = new Map(files.map((file, place) => [JSON.stringify(file), `f[${place}]`]));
    const short = `"paths":(f=>(${lists.replace(/"\/[^"]*"/g, (file) => places.get(file))}))(${JSON.stringify(files)})`;
    return short.length < whole.length ? short : whole;
  });
}

const { customSerializer } = config.serializer;
config.serializer.customSerializer = async (...input) => {
  const output = await customSerializer(...input);
  for (const file of output?.artifacts ?? []) {
    if (file.type === 'js') file.source = listFilesOnce(file.source);
  }
  return output;
};

module.exports = config;
