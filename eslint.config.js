const { defineConfig } = require("eslint/config");
const expo = require("eslint-config-expo/flat");
const tseslint = require("typescript-eslint");

/** Each folder may import only itself and the folders before it in this list. */
const order = [
  "domain/src",
  "src/async",
  "src/i18n",
  "src/device",
  "src/services",
  "src/tracking",
  "src/visits",
  "src/driver",
  "src/core",
  "src/ui",
  "src/screens",
  "src/app",
  "standin",
];
/** The same order for what is inside of src/services and src/tracking. */
const services = ["sql", "platform", "sign-in", "create.ts"].map((folder) => `src/services/${folder}`);
const tracking = [
  "base",
  "native",
  "diagnostics",
  "runtime/authority.ts",
  "runtime/safety",
  "runtime/recording",
  "runtime/upload",
  "runtime/duty",
  "runtime/trip",
  "runtime/parts.ts",
  "runtime/requests",
  "runtime/create.ts",
  "create.ts",
].map((folder) => `src/tracking/${folder}`);

const zones = [order, services, tracking].flatMap((list) =>
  list.flatMap((target, index) =>
    list.slice(index + 1).map((from) => ({
      target: `./${target}`,
      from: `./${from}`,
      message: `${target} may not import ${from}, which comes later: take it as an argument.`,
    })),
  ),
);
/** One page takes this phone's core and hands it to all others, so that a test can hand them another one. */
zones.push({
  target: ["./src/ui/**", "./src/screens/!(shell)/**", "./src/screens/shell/!(root-layout).*"],
  from: "./src/core/index.ts",
  message: "Ask `useCore()`.",
});
/** The library's fields, in the order in which they may know each other. */
const fields = [
  "foundation",
  "delivery",
  "catalogue",
  "sales",
  "fleet",
  "purchasing",
  "finance",
  "people",
].map((field) => `domain/src/${field}`);

/**
 * Small files of later fields that earlier fields need. They import only each other and the files at the top of
 * domain/src, since schemas are built while modules load and a circle would fail there.
 */
const pieces = [
  "foundation/statistics.ts",
  "delivery/site-address.ts",
  "delivery/vocabulary.ts",
  "catalogue/approval-floor.ts",
  "catalogue/stock-age.ts",
  "sales/reports/sales-figures.ts",
  "fleet/vehicle-spec.ts",
  "purchasing/demand/statistics.ts",
  "purchasing/demand-basis.ts",
  "purchasing/item-costs.ts",
  "purchasing/item-health.ts",
  "purchasing/reorder-policy.ts",
  "people/assistant-pieces.ts",
  "people/kpi-figures.ts",
].map((file) => `domain/src/${file}`);

const onlyPieces = (target, from, message) => ({
  target: `./${target}`,
  from: `./${from}`,
  except: pieces
    .filter((piece) => piece.startsWith(`${from}/`))
    .map((piece) => `./${piece.slice(from.length + 1)}`),
  message,
});
const fieldZones = [
  ...fields.flatMap((target, index) =>
    fields
      .slice(index + 1)
      .map((from) =>
        onlyPieces(target, from, `${target}/ comes before ${from}/ and may import only its pieces.`),
      ),
  ),
  ...pieces.flatMap((target) =>
    fields.map((from) => onlyPieces(target, from, "A piece imports only pieces and the top of domain/src.")),
  ),
];

zones.push(...fieldZones);
/** Tests play the whole app over the stand-in platform. */
const zonesOfTests = zones.filter(({ from }) => from !== "./standin" && from !== "./src/core");

/**
 * Position sharing has doors: other folders import only these files of it, so that all else in there may change freely.
 * Tests may look inside.
 */
const behindDoors = {
  from: "./src/tracking",
  message: "Take it from src/tracking/index.ts, or add it there if others may rely on it.",
};
const doors = [
  { ...behindDoors, target: ["./src/*", "./src/!(core|tracking)/**"], except: ["./index.ts"] },
  { ...behindDoors, target: "./src/core", except: ["./index.ts", "./create.ts", "./storage.ts"] },
  {
    target: "./src/tracking",
    from: ["./src/tracking/index.ts", "./src/tracking/storage.ts"],
    message: "This door is for other folders: take it from the file that has it.",
  },
];

/** Time and the phone reach these folders as arguments, so that a test can stand in for both. */
const inner = [
  "domain",
  "src/async",
  "src/i18n",
  "src/services",
  "src/tracking",
  "src/visits",
  "src/driver",
  "src/core",
].map((folder) => `${folder}/**/*.{ts,tsx}`);
const clockMessage = "Take the clock and timers as an argument (src/device/clock.ts).";
const timers = ["setTimeout", "setInterval", "clearTimeout", "clearInterval", "setImmediate"];
const clockCalls = [
  `CallExpression[callee.name=/^(${timers.join("|")})$/]`,
  "NewExpression[callee.name='Date'][arguments.length=0]",
  "CallExpression[callee.object.name='Date'][callee.property.name='now']",
].map((selector) => ({ selector, message: clockMessage }));

/** The console's pages load the domain, and bundlers can't take the object `z` apart. */
const wholeZod = {
  selector: "ImportDeclaration[source.value='zod'] > ImportSpecifier[imported.name='z']",
  message: 'Write `import * as z from "zod"`, so that a page loads only what it uses.',
};

/** Node and browsers have them, the phone's engine doesn't. */
const missingOnPhones = ["toSorted", "groupBy", "fromAsync"].map((property) => ({
  property,
  message: "The phone's JavaScript engine doesn't have it.",
}));

module.exports = defineConfig([
  { ignores: ["**/dist/", "android/", ".expo/"] },
  expo,
  { files: ["*.config.js"], languageOptions: { globals: { __dirname: "readonly" } } },
  {
    settings: {
      "import/resolver": {
        typescript: {
          project: "./tsconfig.json",
          conditionNames: ["@tarvo/source", "react-native", "types", "import", "require", "default"],
        },
      },
    },
    rules: {
      // The compiler finds the same, and oxlint finds import cycles, both in a fraction of the time.
      "import/namespace": "off",
      "import/order": [
        "error",
        {
          alphabetize: { order: "asc", caseInsensitive: true },
          "newlines-between": "never",
          pathGroups: [{ pattern: "@tarvo/**", group: "external" }],
          pathGroupsExcludedImportTypes: [],
        },
      ],
      "import/no-restricted-paths": ["error", { zones: [...zones, ...doors] }],
      "import/consistent-type-specifier-style": ["error", "prefer-inline"],
    },
  },
  {
    files: ["**/*.test.{ts,tsx}", "**/testing/**"],
    rules: { "import/no-restricted-paths": ["error", { zones: zonesOfTests }] },
  },
  {
    files: ["**/*.{ts,tsx}"],
    plugins: { "@typescript-eslint": tseslint.plugin },
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: __dirname } },
    rules: {
      "@typescript-eslint/no-floating-promises": [
        "error",
        { allowForKnownSafeCalls: [{ from: "package", package: "node:test", name: ["test", "describe"] }] },
      ],
      "@typescript-eslint/no-misused-promises": "error",
      // TypeScript reports real ones; a record and its type may share a name.
      "@typescript-eslint/no-redeclare": "off",
      "@typescript-eslint/consistent-type-imports": ["error", { fixStyle: "inline-type-imports" }],
      "@typescript-eslint/no-unused-vars": ["error", { argsIgnorePattern: "^_", varsIgnorePattern: "^_" }],
    },
  },
  {
    files: ["src/**/*.{ts,tsx}", "domain/**/*.ts"],
    ignores: ["**/*.test.{ts,tsx}"],
    rules: { "no-restricted-properties": ["error", ...missingOnPhones] },
  },
  {
    files: inner,
    ignores: ["**/*.test.{ts,tsx}"],
    rules: {
      "no-restricted-imports": [
        "error",
        {
          patterns: [
            {
              regex: "^(react-native|expo)([-/]|$)|^@expo/",
              message: "The phone is reached through the ports of src/device/.",
            },
          ],
        },
      ],
      "no-restricted-syntax": ["error", ...clockCalls],
    },
  },
  {
    files: ["src/screens/**/*.{ts,tsx}", "src/ui/**/*.{ts,tsx}"],
    rules: {
      "@typescript-eslint/no-restricted-imports": [
        "error",
        { patterns: [{ regex: "/device/phone$", allowTypeImports: true, message: "Ask `useCore()`." }] },
      ],
    },
  },
  {
    files: ["src/screens/**/*.{ts,tsx}"],
    ignores: ["**/*.test.{ts,tsx}", "**/testing/**"],
    rules: {
      "@typescript-eslint/no-restricted-imports": [
        "error",
        {
          patterns: [
            {
              regex: "/device/(?!disk-full$|sign-in-page$)",
              allowTypeImports: true,
              message: "Ask `useCore()`.",
            },
          ],
        },
      ],
    },
  },
  {
    files: ["domain/**/*.ts"],
    ignores: ["**/*.test.ts"],
    rules: { "no-restricted-syntax": ["error", ...clockCalls, wholeZod] },
  },
]);
