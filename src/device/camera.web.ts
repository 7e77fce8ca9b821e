import { type CameraPort } from "./camera";

/** A browser on a phone opens the camera for such a field, any other one the file chooser. */
function chooseFile(): Promise<File | null> {
  const field = document.createElement("input");
  field.type = "file";
  field.accept = "image/*";
  field.setAttribute("capture", "environment");
  return new Promise((resolve) => {
    field.addEventListener("change", () => resolve(field.files?.[0] ?? null));
    field.addEventListener("cancel", () => resolve(null));
    field.click();
  });
}

export const camera: CameraPort = {
  requestPermission: async () => true,
  takePicture: async () => {
    const file = await chooseFile();
    return file && URL.createObjectURL(file);
  },
  leftPicture: async () => null,
  forgetForm: () => undefined,
  forgetPictures: async () => undefined,
  load: async (uri, _maxSide, resize) => {
    const decoded = await createImageBitmap(await (await fetch(uri)).blob());
    const { width, height } = decoded;
    const size = resize(width, height) ?? { width };
    const scale = "width" in size ? size.width / width : size.height / height;
    const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale));
    canvas.getContext("2d")?.drawImage(decoded, 0, 0, canvas.width, canvas.height);
    decoded.close();
    return {
      encode: async (quality) =>
        URL.createObjectURL(await canvas.convertToBlob({ type: "image/jpeg", quality })),
      release: () => {
        canvas.width = 0;
      },
    };
  },
};
