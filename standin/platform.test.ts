import { type PhotoUploadRequest } from "@tarvo/domain/delivery/photos";
import { fitsCapacity } from "@tarvo/domain/delivery/planning";
import { createRenewal } from "../src/services/sign-in/renewal";
import { faults } from "./misbehaviour";
import { namedId } from "./named-id";
import { createPlatform } from "./platform";
import { address, imran, openPlatform, salem, salesman, trial } from "./testing/open-platform";

test("every driver has readable days, at any time of the day", async () => {
  for (const time of ["00:05", "08:00", "23:55"]) {
    const { signIn } = openPlatform(Date.parse(`2026-03-02T${time}:00+03:00`));
    for (const driver of [salem, imran, trial]) {
      for (const date of ["2026-03-01", "2026-03-02", "2026-03-03"]) {
        const { trips } = await signIn(driver).trips(date);
        expect(trips.length).toBeGreaterThan(0);
        for (const trip of trips) {
          expect(trip.status).toBe(date === "2026-03-01" ? "completed" : "planned");
          expect(fitsCapacity(trip.capacityLoads, trip.loads, 0)).toBe(true);
        }
        // Whoever opens the app at night can play the day at once.
        if (date === "2026-03-02") expect(trips[0]!.loadingGate).not.toBe("awaiting_loader");
      }
    }
  }
  const { signIn } = openPlatform();
  const stops = (await signIn(salem).trips("2026-03-02")).trips.flatMap((trip) => trip.stops);
  expect(stops.find(({ replannedFrom }) => replannedFrom)).toMatchObject({
    replannedFrom: { date: "2026-03-01", failureReason: "site_closed" },
    loadedAt: expect.any(String),
  });
});

test("dispatch goes on planning while the days pass", async () => {
  const { signIn, clock } = openPlatform();
  await clock.advance(4.7 * 86_400_000);
  const { trips } = await signIn(salem).trips("2026-03-08");
  expect(trips.map(({ status }) => status)).toEqual(["planned", "planned"]);
});

test.each([
  { token: "none", path: "/v1/me", answer: [401, "unauthorized"] },
  { token: "dev:driver", path: "/v1/me", answer: [200] },
  { token: "dev:driver@delivery", path: "/v1/me/trips", answer: [200] },
  { token: "dev:driver@sales", path: "/v1/me/trips", answer: [403, "wrong_surface"] },
  { token: "dev:cashier", path: "/v1/me/trips", answer: [403, "forbidden"] },
  { token: "dev:salesman@sales", path: "/v1/me/trips", answer: [200] },
  { token: "dev:salesman@field", path: "/v1/me/driver-duty", answer: [403, "forbidden"] },
])("$token at $path is answered $answer", async ({ token, path, answer }) => {
  const platform = createPlatform({
    now: () => 0,
    random: () => 0,
    readToken: async () => null,
    stubTokens: true,
  });
  const response = await platform.fetch(address + path, { headers: { Authorization: `Bearer ${token}` } });
  const body = (await response.json()) as { error?: { code: string } };
  expect([response.status, body.error?.code].filter(Boolean)).toEqual(answer);
});

test("a photo counts once its bytes have arrived whole", async () => {
  const { platform, signIn } = openPlatform();
  const api = signIn(imran);
  const { trips } = await api.trips("2026-03-02");
  const stopId = trips[0]!.stops[0]!.id;
  const clientId = namedId("photo");
  const photo: PhotoUploadRequest = {
    clientId,
    stopId,
    stage: "delivery",
    bytes: 4,
    capturedAt: null,
    lat: null,
    lng: null,
    accuracyM: null,
  };
  const { url, contentType } = await api.photoUploadUrl(photo);
  const put = (bytes: number[]) =>
    platform.fetch(url, {
      method: "PUT",
      headers: { "Content-Type": contentType },
      body: new Uint8Array(bytes),
    });

  await put([1, 2]);
  await expect(api.photoComplete(clientId)).rejects.toMatchObject({ code: "upload_missing" });
  await put([1, 2, 3, 4]);
  await api.photoComplete(clientId);
  expect(await api.photoUploadUrl(photo)).toMatchObject({ confirmed: true });
  expect(platform.data.photos.get(clientId)?.bytes).toEqual(new Uint8Array([1, 2, 3, 4]));
  await expect(signIn(salesman).photoUploadUrl(photo)).rejects.toMatchObject({ code: "conflict" });
});

test("it misbehaves as told: for so many requests, and with the deed done or not", async () => {
  const { platform, signIn, clock } = openPlatform();
  const api = signIn(imran);
  const declared = () => platform.data.availability.get("E1002 2026-03-03");
  const lost = { outcome: { kind: "retry" }, status: null };

  platform.misbehave(faults.cutOff, { times: 1 });
  await expect(api.setAvailability("2026-03-03", true)).rejects.toMatchObject(lost);
  expect(declared()).toBe(true);

  const stop = platform.misbehave(faults.silent, { when: ({ method }) => method === "POST" });
  const silent = expect(api.setAvailability("2026-03-03", false)).rejects.toMatchObject(lost);
  await clock.advance(15_000);
  await silent;
  expect(declared()).toBe(true);
  stop();

  platform.misbehave(faults.slow(20_000), { times: 1 });
  const slow = expect(api.setAvailability("2026-03-03", false)).rejects.toMatchObject(lost);
  await clock.advance(15_000);
  await slow;
  expect(declared()).toBe(false);

  platform.misbehave(faults.waking(7), { times: 1 });
  await expect(api.trips("2026-03-02")).rejects.toMatchObject({
    outcome: { waking: true, retryAfterMs: 7000 },
  });
  await api.trips("2026-03-02");
});

test("a test's sign-in is renewed until it is revoked", async () => {
  const { identity, clock, platform } = openPlatform();
  let tokens = identity.signIn(salem);
  const renewal = createRenewal({
    read: async () => tokens,
    write: async (next, isDue) => void ((await isDue()) && (tokens = next)),
    endpoints: async () => ({ token: `${address}/oauth2/token`, revocation: `${address}/oauth2/revoke` }),
    clientId: "field-app",
    clock,
    network: { onChange: () => () => undefined },
    fetchImpl: identity.inFrontOf(platform.fetch),
  });
  const first = tokens.accessToken;
  await clock.advance(3_600_000);
  expect(await identity.readToken(first)).toBeNull();
  expect(await identity.readToken((await renewal.accessToken())!)).toBe(salem);
  await renewal.revoke(tokens.refreshToken!);
  await clock.advance(3_600_000);
  expect(await renewal.accessToken()).toBeNull();
});
