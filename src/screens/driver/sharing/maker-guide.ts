import { type TranslationKey } from "../../../i18n/en";

/** Guides to the setting for work in the background, which every maker of phones puts somewhere else. */
const GUIDES: readonly { key: TranslationKey; makers: readonly string[] }[] = [
  { key: "driver.battery.xiaomi", makers: ["xiaomi", "redmi", "poco"] },
  { key: "driver.battery.oppo", makers: ["oppo", "realme", "oneplus"] },
  { key: "driver.battery.vivo", makers: ["vivo", "iqoo"] },
  { key: "driver.battery.huawei", makers: ["huawei", "honor"] },
  { key: "driver.battery.samsung", makers: ["samsung"] },
  { key: "driver.battery.tecno", makers: ["tecno", "infinix", "itel", "transsion"] },
  { key: "driver.battery.motorola", makers: ["motorola"] },
];

/** The guide for a phone. The brand counts before the manufacturer, since it says more about the phone's menus. */
export function manufacturerGuide(manufacturer: string, brand = ""): TranslationKey {
  for (const name of [brand, manufacturer]) {
    const guide = GUIDES.find(({ makers }) => makers.includes(name.trim().toLowerCase()));
    if (guide) return guide.key;
  }
  return "driver.battery.other";
}
