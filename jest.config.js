module.exports = {
  preset: 'jest-expo/android',
  testMatch: ['<rootDir>/src/**/*.test.{ts,tsx}', '<rootDir>/service/**/*.test.ts'],
  setupFiles: ['<rootDir>/scripts/jestSetup.ts'],
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
  // These packages ship ES modules or untranspiled sources.
  transformIgnorePatterns: [
    '/node_modules/(?!(.pnpm|react-native|@react-native|@react-native-community|expo|@expo|expo-.*|@expo-.*|react-navigation|@react-navigation|@shopify/flash-list|echarts|zrender|jalaali-js)/?)',
    '/node_modules/react-native-reanimated/plugin/',
  ],
};
