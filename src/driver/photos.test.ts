import { id } from "@tarvo/domain/delivery/testing/trip";
import { createSimulatedPhone } from "../device/simulated/phone";
import { createDriverApi } from "../services/platform/driver-api";
import { createPhotoFiles } from "./photo-files";
import { photoName, photoWithinLimit, readQueuedPhoto, resizeTarget } from "./photos";
import { sendPhoto } from "./send-photo";
import { uploadAllowed } from "./upload-address";

const API = "https://api.test";
const clientId = id(70);

/** A phone with one stored photo; `answers` says how the server replies at each of the three steps. */
async function createField(
  answers: { address?: object; upload?: () => Promise<Response>; confirm?: Response } = {},
) {
  const requests: string[] = [];
  const address = {
    clientId,
    key: "k",
    url: "https://storage.test/put?sig=1",
    contentType: "image/jpeg",
    expiresInSeconds: 60,
    confirmed: false,
    ...answers.address,
  };
  const phone = createSimulatedPhone({
    fetch: async (input, init) => {
      const request = new Request(input, init);
      requests.push(`${request.method} ${new URL(request.url).pathname} ${(await request.text()).length}`);
      if (request.url.endsWith("/upload-url")) return Response.json(address);
      if (request.method === "PUT") return answers.upload?.() ?? new Response(null, { status: 200 });
      return answers.confirm ?? Response.json({ clientId, confirmedAt: "2026-03-01T08:00:00Z" });
    },
  });
  const { clock, files: port, fetch: fetchImpl } = phone.restart();
  const files = createPhotoFiles({ files: port, clock });
  const api = createDriverApi({ baseUrl: API, clock, fetchImpl, getToken: async () => "token" });
  const stored = await files.storePhoto(phone.files.capture(new Uint8Array(9)), clientId);
  const photo = readQueuedPhoto({
    clientId,
    tripId: id(900),
    stopId: id(1),
    stage: "delivery",
    ...stored,
    uri: `file:///an/older/install/${clientId}.jpg`,
  })!;
  const send = () => sendPhoto(photo, api, files, { apiBaseUrl: API });
  return { phone, files, requests, send, names: () => phone.files.names("driver") };
}

test("a photo is uploaded, confirmed and only then deleted, wherever the app's folder has moved", async () => {
  const { requests, send, names } = await createField();
  await send();
  expect(requests).toEqual([
    expect.stringMatching(/^POST \/v1\/me\/photos\/upload-url /),
    "PUT /put 9",
    `POST /v1/me/photos/${clientId}/complete 0`,
  ]);
  expect(names()).toEqual([]);
});

test("a photo that the server holds already is not uploaded again", async () => {
  const { requests, send, names } = await createField({ address: { confirmed: true } });
  await send();
  expect([requests.length, names()]).toEqual([1, []]);
});

const refusal = (code: string, status: number) =>
  Response.json({ error: { code, message: "No" } }, { status });
test.each([
  {
    name: "an insecure address",
    answers: { address: { url: "http://api.test/put" } },
    failure: ["retry", false, "Photo upload held back: the upload address is not secure"],
  },
  {
    name: "a storage that refuses",
    answers: { upload: async () => new Response(null, { status: 403 }) },
    failure: ["retry", false, "Photo upload failed: HTTP 403"],
  },
  {
    name: "a broken connection",
    answers: { upload: () => Promise.reject(new TypeError("Network request failed")) },
    failure: ["retry", true, "Photo upload failed: Network request failed"],
  },
  {
    name: "a storage that lost the file",
    answers: { confirm: refusal("upload_missing", 409) },
    failure: ["retry", false, "The upload did not arrive; sending the photo again"],
  },
  {
    name: "a stop that takes no photos",
    answers: { confirm: refusal("stop_unknown", 404) },
    failure: ["rejected", false, "stop_unknown: No"],
  },
])("$name leaves the photo on the phone", async ({ answers, failure }) => {
  const { send, names } = await createField(answers);
  const [outcome, stopsPass, message] = failure;
  await expect(send()).rejects.toMatchObject({ outcome, stopsPass, message });
  expect(names()).toEqual([`${clientId}.jpg`]);
});

test("an upload that stalls is given up after 90 seconds", async () => {
  const { phone, send } = await createField({ upload: () => new Promise(() => undefined) });
  let failure: unknown = null;
  void send().catch((error: unknown) => (failure = error));
  await phone.clock.advance(89_999);
  expect(failure).toBeNull();
  await phone.clock.advance(1);
  expect(failure).toMatchObject({ outcome: "retry", stopsPass: true });
});

test("a photo whose file is gone is refused for good", async () => {
  const { files, requests, send } = await createField();
  await files.remove(`${clientId}.jpg`);
  const message = "photo_missing: The photo is no longer on this phone";
  await expect(send()).rejects.toMatchObject({ outcome: "rejected", message });
  expect(requests).toHaveLength(1);
});

test("the sweep deletes what nobody needs, once it is an hour old", async () => {
  const { phone, files, names } = await createField();
  await files.storePhoto(phone.files.capture(new Uint8Array(1)), "orphan");
  await phone.clock.advance(3_600_000);
  expect(await files.sweepPhotoFiles([clientId], phone.clock.now())).toBe(0);
  await phone.clock.advance(1);
  expect(await files.sweepPhotoFiles([clientId], phone.clock.now())).toBe(1);
  expect(names()).toEqual([`${clientId}.jpg`]);
});

test.each([
  ["https://storage.test/a", API, true],
  ["HTTPS://storage.test", null, true],
  ["http://10.0.2.2:9000/a", "http://10.0.2.2:8080", true],
  ["http://[::1]:9000/a", "http://[::1]/", true],
  ["http://10.0.2.2/a", "https://10.0.2.2", false],
  ["http://10.0.2.2@evil.test/a", "http://10.0.2.2", false],
  ["http://evil.test\\@10.0.2.2/a", "http://10.0.2.2", false],
  ["https://storage.test/a b", API, false],
  ["https://user@", API, false],
  ["ftp://storage.test", API, false],
  ["//storage.test", API, false],
])("a photo for %s with the API at %s may go: %s", (address, api, allowed) => {
  expect(uploadAllowed(address, api)).toBe(allowed);
});

test("only plain file names lead to a photo", () => {
  const uris = ["file:///a/b/c.jpg?x=/d.jpg#e", "c.jpg", "a/..", "a/.hidden", "a/my photo.jpg", "a/"];
  expect(uris.map(photoName)).toEqual(["c.jpg", "c.jpg", null, null, null, null]);
});

test("an empty file, as a full disk leaves behind, passes for no photo", () => {
  expect([0, 1].map(photoWithinLimit)).toEqual([false, true]);
});

test("a picture is shrunk by its longer side", () => {
  expect(resizeTarget(4000, 3000)).toEqual({ width: 1600 });
  expect(resizeTarget(3000, 4000)).toEqual({ height: 1600 });
  expect(resizeTarget(1200, 1600)).toBeNull();
});
