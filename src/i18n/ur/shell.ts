import { type shell as en } from "../en/shell";

export const shell: Record<keyof typeof en, string> = {
  "app.name": "ترفو",
  "language.toggle": "বাংলা",
  "driver.required": "ضروری",
};
