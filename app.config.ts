import type { ExpoConfig } from 'expo/config';
import { type ConfigPlugin, withMainApplication } from 'expo/config-plugins';

const env = process.env;
const routes = env.TEJORIX_ROUTES ?? './src/routes';
const brand = env.TEJORIX_BRAND === 'korvel' ? 'korvel' : 'tejorix';
// Android refuses plain HTTP in a release build. The service of developers speaks nothing else.
const isPlainHttp = !env.TEJORIX_API_ROOT?.startsWith('https:');

/**
 * React Native reads the direction of the layout before any module of the app runs: without this, the first start on a
 * phone set to a left-to-right language would be mirrored.
 */
const withRightToLeftStart: ConfigPlugin = (own) =>
  withMainApplication(own, (change) => {
    const { contents, language } = change.modResults;
    const start = '    super.onCreate()\n';
    if (language !== 'kt' || !contents.includes(start)) throw new Error('MainApplication has another shape.');
    change.modResults.contents = contents.replace(
      start,
      `${start}    com.facebook.react.modules.i18nmanager.I18nUtil.instance.forceRTL(this, true)\n`,
    );
    return change;
  });

const config: ExpoConfig = {
  name: brand === 'korvel' ? 'کوروِل' : 'تجوریکس',
  slug: 'tejorix',
  scheme: brand,
  version: env.TEJORIX_VERSION || '1.0.0',
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  platforms: ['android', 'web'],
  icon: './assets/icon.png',
  android: {
    versionCode: Number(env.TEJORIX_VERSION_CODE || 1),
    package: env.TEJORIX_ANDROID_PACKAGE || `com.${brand}.mobile`,
    adaptiveIcon: { foregroundImage: './assets/icon.png', backgroundColor: '#4a2849' },
    // The project template asks for it for the developers' menu, which debug builds name themselves.
    blockedPermissions: ['android.permission.SYSTEM_ALERT_WINDOW'],
    googleServicesFile: env.TEJORIX_GOOGLE_SERVICES_FILE || undefined,
  },
  web: { favicon: './assets/icon.png', bundler: 'metro', output: 'single', name: 'تجوریکس', lang: 'fa' },
  plugins: [
    // One bundle, as on the phone. The blank page that start-up is measured against keeps Expo's default.
    // The router's own list of all screens is for developers.
    ['expo-router', { root: routes, asyncRoutes: routes === './bench/blank', sitemap: false }],
    ['expo-localization', { supportsRTL: true, forcesRTL: true }],
    withRightToLeftStart as never,
    ['expo-splash-screen', { image: './assets/icon.png', backgroundColor: '#ffffff', imageWidth: 160 }],
    'expo-secure-store',
    'expo-local-authentication',
    'expo-font',
    'expo-image',
    ['expo-build-properties', { android: { usesCleartextTraffic: isPlainHttp } }],
    // The channel is the one that the app makes: messages that come while it is closed go there too.
    [
      'expo-notifications',
      { icon: './assets/notification.png', color: '#824785', defaultChannel: 'messages' },
    ],
    [
      'expo-image-picker',
      {
        cameraPermission: 'برای عکس گرفتن از رسید و مدارک، دسترسی به دوربین لازم است.',
      },
    ],
    'expo-speech-recognition',
  ],
  experiments: { reactCompiler: true },
  extra: {
    apiRoot: env.TEJORIX_API_ROOT,
    appEnv: env.TEJORIX_APP_ENV,
    brand: env.TEJORIX_BRAND,
    installChannel: env.TEJORIX_INSTALL_CHANNEL,
    panelRoot: env.TEJORIX_PANEL_ROOT,
    buildId: env.TEJORIX_BUILD_ID,
    pushProvider: env.TEJORIX_PUSH_PROVIDER,
    supportPhones: env.TEJORIX_SUPPORT_PHONES,
    furtherOrigins: env.TEJORIX_SERVICE_ORIGINS,
    nonProductionHosts: env.TEJORIX_NON_PRODUCTION_HOSTS,
  },
};

export default config;
