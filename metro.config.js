const { getDefaultConfig } = require("expo/metro-config");
const { exclude: leftOut } = require("./package.json").expo.autolinking;

const config = getDefaultConfig(__dirname);

// SQLite runs in the browser as WebAssembly.
config.resolver.assetExts.push("wasm");
// The domain package gives this repository its sources, everybody else its built files.
config.resolver.unstable_conditionNames = ["@tarvo/source", ...config.resolver.unstable_conditionNames];
config.resolver.resolveRequest = (context, name, platform) => {
  // The router needs this library only for toolbars. No page has one, so what would miss the library never runs.
  if (name.startsWith("@expo/ui") && /[\\/]expo-router[\\/]/.test(context.originModulePath)) {
    return { type: "empty" };
  }
  if (
    platform === "android" &&
    leftOut.some((library) => name === library || name.startsWith(`${library}/`))
  ) {
    // On the phone, the app would end as soon as it gets there.
    throw new Error(
      `${context.originModulePath} uses ${name}, whose native half package.json leaves out (autolinking.exclude)`,
    );
  }
  // A megabyte of icons for the system's own tab bars, which the app doesn't use.
  if (name.startsWith("@expo-google-fonts/material-symbols")) return { type: "empty" };
  // zod can say its messages in fifty languages; the app shows none of them.
  const allLanguages = name === "../locales/index.js" && /[\\/]zod[\\/]/.test(context.originModulePath);
  return context.resolveRequest(context, allLanguages ? "../locales/en.js" : name, platform);
};
// A module runs when something first uses it, not before the first page shows.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: true },
});
// Settings are written into the bundle, so a changed one must not find the old bundle in the cache.
config.cacheVersion = JSON.stringify(
  Object.entries(process.env)
    .filter(([name]) => name.startsWith("EXPO_PUBLIC_"))
    .sort(),
);

module.exports = config;
