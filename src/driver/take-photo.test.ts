import { createSimulatedPhone } from "../device/simulated/phone";
import { createPhotoFiles } from "./photo-files";
import { type Shot } from "./photos";
import { createPhotographer, type Recipient } from "./take-photo";

const MEGABYTE = 1024 * 1024;

function driverWithCamera() {
  const phone = createSimulatedPhone();
  /** Photos by the form that has them: each has a photo once. */
  const kept = new Set<string>();
  let photos = 0;
  const newId = () => `photo-${(photos += 1)}`;
  const recipient = (form: string): Recipient => ({
    form,
    keep: async (shot) => void kept.add(`${form}: ${shot.clientId}`),
  });
  const startApp = () => {
    const device = phone.restart();
    return createPhotographer(device, createPhotoFiles(device));
  };
  const photographer = startApp();
  /** Files outside of the photo folder that nobody needs any more. */
  const leftovers = async () => {
    const temporary = Array.from({ length: 9 }, (_, index) => `file:///cache/camera-${index + 1}.jpg`);
    return (await Promise.all(temporary.map(phone.files.port.size))).filter((size) => size !== null);
  };
  const take = () => photographer.takePhoto(newId, recipient("stop-1 deliver"));
  return { phone, photographer, startApp, newId, recipient, kept, take, leftovers };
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
  expect(phone.files.names("driver")).toEqual(["photo-1.jpg"]);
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

test.each(Array.from({ length: 30 }, (_, moment) => [moment]))(
  "a photo reaches its own form when Android ends the app %d moments after it was taken",
  async (moment) => {
    const { phone, startApp, recipient, kept, take, leftovers } = driverWithCamera();
    phone.camera.endsApp = moment === 0;
    void take();
    while ((await leftovers()).length === 0);
    for (let passed = 0; passed < moment; passed += 1) await Promise.resolve();

    const next = startApp();
    expect(await next.leftPicture("stop-2 deliver")).toBeNull();
    const left = await next.leftPicture("stop-1 deliver");
    if (left) await next.keep(left, recipient("stop-1 deliver"));
    expect([...kept]).toEqual(["stop-1 deliver: photo-1"]);
    expect(await next.leftPicture("stop-1 deliver")).toBeNull();
  },
);

test("a photo that is being stored goes to its form as it was opened last, and before the next one is taken", async () => {
  const { phone, photographer, newId, recipient, kept, take } = driverWithCamera();
  const first = take();
  while (phone.camera.held === 0) await Promise.resolve();
  const next = photographer.takePhoto(newId, recipient("stop-1 fail"));
  expect(await photographer.leftPicture("stop-1 fail")).toBeNull();
  const left = await photographer.leftPicture("stop-1 deliver");
  const reopened: Shot[] = [];
  const keep = async (shot: Shot) => void reopened.push(shot);
  await photographer.keep(left!, { ...recipient("stop-1 deliver"), keep });
  expect(reopened).toMatchObject([{ clientId: "photo-1" }]);
  await Promise.all([first, next]);
  expect([...kept]).toEqual(["stop-1 fail: photo-2"]);
});
