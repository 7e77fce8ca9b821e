import { phone } from "../../../device/phone";
import { createLocator, createPositionReader } from "./locate";

export const readPosition = createPositionReader(phone);

/** The app's one: a fix that one screen has found serves the next one as well. */
export const locator = createLocator(readPosition, phone.clock);
