/*
 * Checks the mail helpers on plain values: who has a mailbox, whether it belongs to the signed-in
 * user, and how its address is put together.
 */
import { createHash } from "node:crypto";
import { matchesMailUser, nativeMailSubject, nativeMailUrl } from "./mail";

const api = "https://api.velmora.example";
const token = `e30.${Buffer.from('{"sub":"driver-1"}').toString("base64url")}.x`;

test("only an account of the production platform has a mailbox", () => {
  expect(nativeMailSubject("cognito", token, api, api)).toBe("driver-1");
  expect(nativeMailSubject("stub", token, api, api)).toBeNull();
  expect(nativeMailSubject("cognito", token, "https://test.velmora.example", api)).toBeNull();
  // Two empty addresses are equal, so the comparison alone would let this case through. It gives
  // null because an empty production address is refused before that.
  expect(nativeMailSubject("cognito", token, "", "")).toBeNull();
});

test("nobody opens the mailbox of somebody else or of a test account", () => {
  const me = { sub: "driver-1", isTest: false, viewingAs: null };
  const viewingAs = { userId: "b8a4c9de-7e6b-4f0e-9c2f-0d6f3f5a1e11", name: null, role: "driver" } as const;
  expect(matchesMailUser("driver-1", me)).toBe(true);
  expect(matchesMailUser("driver-2", me)).toBe(false);
  expect(matchesMailUser("driver-1", { ...me, isTest: true })).toBe(false);
  expect(matchesMailUser("driver-1", { ...me, viewingAs })).toBe(false);
});

test("the mailbox can check who comes without being told", async () => {
  const sha256 = async (text: string) => createHash("sha256").update(text).digest("hex");
  const url = await nativeMailUrl("en", "driver-1", "nonce", sha256, "https://mail.velmora.example");
  // The hash covers the nonce, a colon and the subject, in that order. The address carries the
  // nonce and the hash, but not the subject itself.
  const digest = await sha256("nonce:driver-1");
  expect(url).toBe(`https://mail.velmora.example/mobile/?lang=en#native=nonce.${digest}`);
});
