/*
 * Bundles the gallery for the browser once, then takes one screenshot per shot. For each shot it
 * writes a page with one iframe per look, every iframe opening the same gallery with another hash,
 * and brings the frames into the wanted state before the picture. The shots share that page's file
 * and one browser tab, so they have to run one after another. Names on the command line narrow the
 * shots, and LOOKS, WIDTH and HEIGHT in the environment change the phones.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { build, type Plugin } from "esbuild";
import { type Frame } from "playwright-core";
import { launchBrowser } from "../browser";

/**
 * Pictures of the component kit, to be looked at: `npx tsx e2e/kit-gallery/shoot.ts [scene …]` writes them to
 * dist/kit-gallery, on a phone's screen, in two directions and every palette.
 */
const folder = resolve("dist/kit-gallery");

interface Shot {
  /**
   * Names the picture's file and, up to the first hyphen, the scene: `driver-profile` opens
   * `driver` and is written to driver-profile.png. Two shots of the same name would overwrite each
   * other.
   */
  name: string;
  /** Added to the address, see gallery.tsx. */
  options?: string;
  /** Brings the page into the state that is wanted. */
  prepare?(page: Frame): Promise<void>;
}

/**
 * Makes a `prepare` that presses the button or radio at a position, counted from 0 in the order of
 * the frame's document.
 */
const press =
  (index: number, role: "button" | "radio" = "button") =>
  async (page: Frame) => {
    await page.getByRole(role).nth(index).click();
    // Leaves what the press opened some time to finish moving before the picture.
    await page.waitForTimeout(400);
  };

const shots: Shot[] = [
  { name: "controls" },
  { name: "buttons" },
  { name: "inputs" },
  { name: "notices" },
  { name: "driver" },
  { name: "driver-profile", prepare: press(0) },
  { name: "driver-emergency", prepare: press(1) },
  { name: "plain" },
  { name: "plain-ended", options: "&ended" },
  { name: "plain-links", prepare: press(0) },
  { name: "plain-appearance", prepare: press(1) },
  { name: "sheet" },
  { name: "loading" },
];

/** What the kit needs of Node or of the app's routes, which the gallery has not. */
const standIns: Record<string, string> = {
  "node:async_hooks": "export class AsyncLocalStorage { getStore() {} }",
  "expo-router": "export const router = { push() {} }; export const useFocusEffect = () => {};",
};

const withoutApp: Plugin = {
  name: "without-app",
  setup({ onResolve, onLoad }) {
    // Only an exact match is replaced. For any other path, undefined hands the import back to
    // esbuild's usual resolution.
    onResolve({ filter: /.*/ }, ({ path }) =>
      path in standIns ? { path, namespace: "stand-in" } : undefined,
    );
    // The namespace keeps these modules away from the file system, so their source comes from the
    // table.
    onLoad({ filter: /.*/, namespace: "stand-in" }, ({ path }) => ({ contents: standIns[path] }));
  },
};

/**
 * Writes the bundle and a page that loads it, and returns the page's file URL, to which shoot adds
 * the hash. The script stands after the root element because the gallery looks for that as soon as
 * it runs.
 */
async function buildGallery(): Promise<string> {
  mkdirSync(folder, { recursive: true });
  await build({
    entryPoints: ["e2e/kit-gallery/gallery.tsx"],
    outfile: `${folder}/gallery.js`,
    bundle: true,
    jsx: "automatic",
    alias: { "react-native": "react-native-web" },
    plugins: [withoutApp],
    conditions: ["@tarvo/source", "browser"],
    mainFields: ["browser", "module", "main"],
    resolveExtensions: [".web.tsx", ".web.ts", ".web.js", ".tsx", ".ts", ".js", ".json"],
    loader: { ".png": "dataurl", ".ttf": "dataurl", ".js": "jsx" },
    define: {
      __DEV__: "false",
      global: "globalThis",
      "process.env.EXPO_OS": '"web"',
      "process.env.EXPO_PUBLIC_API_URL": '"http://localhost:4000"',
      "process.env.NODE_ENV": '"development"',
      "process.env": "{}",
    },
    logLevel: "error",
  });
  const page = `${folder}/index.html`;
  writeFileSync(
    page,
    `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<style>html, body, #root { height: 100%; margin: 0 } #root { display: flex }</style>
<div id="root"></div><script src="gallery.js"></script>`,
  );
  return pathToFileURL(page).href;
}

/**
 * Looks are separated by spaces, each a language and a theme joined by a hyphen: `ar-oled` becomes
 * `locale=ar&theme=oled`.
 */
const looks: string[] = (process.env.LOOKS ?? "en-light ar-light en-oled ar-grayscale").split(" ");
const width = Number(process.env.WIDTH ?? 360);
const height = Number(process.env.HEIGHT ?? 740);

/** One picture for each shot, with all looks side by side. */
async function shoot(only: string[]): Promise<void> {
  const address = await buildGallery();
  const browser = await launchBrowser();
  // Room for each phone and its gap of 8: four looks of 360 make 4 × 368 = 1472 wide, which the
  // scale of 1.25 turns into a picture of 1840 pixels.
  const viewport = { width: looks.length * (width + 8), height };
  const page = await browser.newPage({ viewport, deviceScaleFactor: 1.25 });
  page.on("pageerror", (error) => console.error(error.message));
  page.on("console", (message) => {
    if (["error", "warning"].includes(message.type())) console.error(message.text());
  });
  for (const { name, options = "", prepare } of shots) {
    // Names must match in full: `driver` takes that shot alone, without `driver-profile`. With no
    // names, every shot is taken.
    if (only.length > 0 && !only.includes(name)) continue;
    const phones = looks.map((look) => {
      const [locale, theme] = look.split("-");
      const source = `${address}#scene=${name.split("-")[0]}&locale=${locale}&theme=${theme}${options}`;
      return `<iframe src="${source}" width="${width}" height="${height}"></iframe>`;
    });
    const overview = `${folder}/overview.html`;
    writeFileSync(
      overview,
      `<!doctype html><style>body { margin: 0; display: flex; gap: 8px; background: #888 } iframe { border: 0 }</style>
${phones.join("\n")}`,
    );
    await page.goto(pathToFileURL(overview).href);
    // The first frame is the overview page itself, so only the phones are prepared.
    for (const frame of page.frames().slice(1)) {
      // Text drawn before its font has loaded would have other widths and line breaks in the
      // picture.
      await frame.evaluate(() => document.fonts.ready);
      await frame.waitForTimeout(150);
      await prepare?.(frame);
    }
    await page.screenshot({ path: `${folder}/${name}.png` });
  }
  await browser.close();
}

shoot(process.argv.slice(2)).catch((error: unknown) => {
  console.error(error);
  // Sets the code without ending the process, so that output still under way can finish.
  process.exitCode = 1;
});
