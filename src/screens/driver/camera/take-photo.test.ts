import { createSimulatedPhone } from "../../../device/simulated/phone";
import { createPhotoFiles } from "../../../driver/photo-files";
import { createPhotographer } from "./take-photo";

const MEGABYTE = 1024 * 1024;

function driverWithCamera() {
  const phone = createSimulatedPhone();
  const device = phone.restart();
  const photographer = createPhotographer(device, createPhotoFiles(device));
  const newId = () => "photo-1";
  /** Files outside of the photo folder that nobody needs any more. */
  const leftovers = async () => {
    const temporary = Array.from({ length: 9 }, (_, index) => `file:///cache/camera-${index + 1}.jpg`);
    return (await Promise.all(temporary.map(device.files.size))).filter((size) => size !== null);
  };
  return { phone, photographer, newId, take: () => photographer.takePhoto(newId), leftovers };
}

test.each([
  [4000, 3000, "1600 x 1200"],
  [3000, 4000, "1200 x 1600"],
  [1200, 900, "1200 x 900"],
])("a photo of %d x %d is kept as %s", async (width, height, size) => {
  const { phone, take, leftovers } = driverWithCamera();
  phone.camera.subject = { width, height, bytesAt: () => 1000 };
  expect(await take()).toMatchObject({
    kind: "shot",
    shot: { clientId: "photo-1", bytes: 1000, capturedAt: "2026-03-02T05:00:00.000Z" },
  });
  expect(phone.camera.decoded).toEqual([size]);
  expect(phone.files.names("driver")).toEqual(["photo-1.jpg"]);
  expect(await leftovers()).toEqual([]);
  expect(phone.camera.held).toBe(0);
});

test("a photo too large for the server is kept in lower quality, or not at all", async () => {
  const { phone, take } = driverWithCamera();
  phone.camera.subject = { width: 10, height: 10, bytesAt: (quality) => quality * 10 * MEGABYTE };
  expect(await take()).toMatchObject({ shot: { bytes: 4 * MEGABYTE } });
  phone.camera.subject.bytesAt = () => 6 * MEGABYTE;
  expect(await take()).toEqual({ kind: "failed" });
  expect(phone.files.names("driver")).toEqual([]);
});

test("nothing stays behind when there is no photo", async () => {
  const { phone, take, leftovers } = driverWithCamera();
  phone.setDiskFull(true);
  expect(await take()).toEqual({ kind: "full" });
  phone.camera.subject = null;
  expect(await take()).toEqual({ kind: "cancelled" });
  phone.camera.allowed = false;
  expect(await take()).toEqual({ kind: "denied" });
  expect(phone.files.names("driver")).toEqual([]);
  expect(await leftovers()).toEqual([]);
  expect(phone.camera.held).toBe(0);
});

test("a photo over which Android has ended the app is found by its own form, once", async () => {
  const { phone, photographer, newId, leftovers } = driverWithCamera();
  phone.camera.endsApp = true;
  void photographer.takePhoto(newId, "stop-1 deliver");
  await phone.clock.advance(60_000);

  expect(await photographer.leftPicture("stop-2 deliver")).toBeNull();
  const left = await photographer.leftPicture("stop-1 deliver");
  expect(left && (await photographer.keep(left, newId))).toMatchObject({
    kind: "shot",
    shot: { clientId: "photo-1", capturedAt: "2026-03-02T05:00:00.000Z" },
  });
  expect(await photographer.leftPicture("stop-1 deliver")).toBeNull();
  expect(await leftovers()).toEqual([]);
});
