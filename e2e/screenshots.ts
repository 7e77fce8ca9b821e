// Takes the pictures of the README: a delivery day in both reading directions.
import { mkdirSync } from "node:fs";
import { buildWeb } from "../scripts/build-web";
import { openApp } from "./app";
import {
  depart,
  type DriverDay,
  driveTo,
  fillHandover,
  loadTruck,
  press,
  sees,
  startDay,
  stopsOf,
} from "./driver-day";

const folder = "docs";

async function photographDay(language: "en" | "ar"): Promise<void> {
  const app = await openApp({ locale: language });
  const pictures: Buffer[] = [];
  const take = async () => {
    // Let pictures load and presses fade.
    await app.page.waitForTimeout(800);
    pictures.push(await app.page.screenshot());
  };
  try {
    const day: DriverDay = await startDay(app, "Imran Khan", language);
    await sees(day, "deliveries.title");
    await take();
    await loadTruck(day);
    await take();
    await depart(day);
    const [first] = stopsOf(day);
    await driveTo(day, first);
    await sees(day, "driver.stop.deliver");
    await take();
    await fillHandover(day);
    await take();
    await press(day, "driver.back");
    await paste(
      day,
      language === "ar" ? pictures.toReversed() : pictures,
      `${folder}/delivery-day-${language}.png`,
    );
  } finally {
    await app.close();
  }
}

/** Puts the pictures side by side. */
async function paste({ app }: DriverDay, pictures: Buffer[], path: string): Promise<void> {
  const page = await app.browser.newPage({ viewport: { width: 1240, height: 620 } });
  const images = pictures
    .map((picture) => `<img src="data:image/png;base64,${picture.toString("base64")}">`)
    .join("");
  await page.setContent(`<style>
    body { margin: 0; display: flex; gap: 16px; padding: 16px; background: #cfd6de }
    img { width: 290px; border-radius: 16px }
  </style>${images}`);
  await page.screenshot({ path, fullPage: true });
}

buildWeb();
mkdirSync(folder, { recursive: true });
void photographDay("en").then(() => photographDay("ar"));
