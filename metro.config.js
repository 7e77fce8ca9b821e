const { getDefaultConfig } = require("expo/metro-config");

const config = getDefaultConfig(__dirname);

// SQLite runs in the browser as WebAssembly.
config.resolver.assetExts.push("wasm");
// The domain package gives this repository its sources, everybody else its built files.
config.resolver.unstable_conditionNames = ["source", ...config.resolver.unstable_conditionNames];
// Settings are written into the bundle, so a changed one must not find the old bundle in the cache.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith("EXPO_PUBLIC_"))
    .sort(),
);

module.exports = config;
