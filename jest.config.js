// Days and hours are read in the time zone of the app's users, wherever the tests run.
process.env.TZ ??= 'Asia/Tehran';

module.exports = {
  preset: 'jest-expo/android',
  testMatch: ['<rootDir>/src/**/*.test.{ts,tsx}', '<rootDir>/service/**/*.test.ts'],
  testTimeout: 20_000,
  // A worker that is done needs about half a second to give back its memory.
  workerGracefulExitTimeout: 5_000,
  setupFiles: ['<rootDir>/scripts/jestSetup.ts'],
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
  // These packages ship ES modules or untranspiled sources.
  transformIgnorePatterns: [
    '/node_modules/(?!(.pnpm|react-native|@react-native|@react-native-community|expo|@expo|expo-.*|@expo-.*|react-navigation|@react-navigation|@shopify/flash-list|echarts|zrender|jalaali-js|standard-navigation)/?)',
    '/node_modules/react-native-reanimated/plugin/',
  ],
};
