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

module.exports = config;
