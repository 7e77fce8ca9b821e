import { type shell as en } from "../en/shell";

export const shell: Record<keyof typeof en, string> = {
  "app.name": "টারভো",
  "language.toggle": "العربية",
  "driver.required": "আবশ্যক",
};
