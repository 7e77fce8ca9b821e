import { phone } from "../../../device/phone";
import { createPhotoFiles } from "../../../driver/photo-files";
import { createPhotographer } from "./take-photo";

export const photoFiles = createPhotoFiles(phone);
export const photographer = createPhotographer(phone, photoFiles);

/** Where an image view finds a stored photo. */
export async function photoAddress(uri: string): Promise<string> {
  return phone.files.preview(await photoFiles.currentPhotoUri(uri));
}
