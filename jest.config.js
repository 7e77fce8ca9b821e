/** Rules and services run in plain Node; screens run on React Native's test renderer. */
module.exports = {
  // Tests run on a virtual clock; how long they take says only how busy the machine is.
  testTimeout: 180_000,
  globalSetup: "./scripts/test-files.cjs",
  globalTeardown: "./scripts/test-files.cjs",
  projects: [
    {
      displayName: "logic",
      testEnvironment: "node",
      testEnvironmentOptions: { customExportConditions: ["@tarvo/source", "node", "require", "default"] },
      // Schemas read as they do on phones.
      setupFiles: ["<rootDir>/src/uncompiled-schemas.ts"],
      setupFilesAfterEnv: ["<rootDir>/src/async/testing/watch-chains.ts"],
      testMatch: ["**/*.test.ts"],
      testPathIgnorePatterns: ["/node_modules/", "/dist/", "/e2e/"],
      modulePathIgnorePatterns: ["<rootDir>/dist/", "<rootDir>/domain/dist/"],
      transform: { "\\.[jt]sx?$": "babel-jest" },
      // Babel reads EXPO_PUBLIC_* settings through this module, which is not built for Node.
      transformIgnorePatterns: ["/node_modules/(?!expo/virtual/)"],
    },
    {
      displayName: "screens",
      // The app is for Android alone.
      preset: "jest-expo/android",
      setupFilesAfterEnv: ["<rootDir>/src/async/testing/watch-chains.ts"],
      // The router's tests replace all timers. Turns of the event loop are no timers: files and answers need them.
      fakeTimers: { doNotFake: ["nextTick", "queueMicrotask", "setImmediate", "clearImmediate"] },
      testEnvironmentOptions: { customExportConditions: ["@tarvo/source", "require", "react-native"] },
      testMatch: ["**/*.test.tsx"],
      testPathIgnorePatterns: ["/node_modules/", "/dist/", "/e2e/"],
      modulePathIgnorePatterns: ["<rootDir>/dist/", "<rootDir>/domain/dist/"],
    },
  ],
};
