import {
  PhotoClientParamsSchema,
  PhotoConfirmSchema,
  PhotoUploadRequestSchema,
  PhotoUploadSchema,
} from "@tarvo/domain/delivery/photos";
import { Hono } from "hono";
import { employeeOf, type Signed } from "../access";
import { answer, check, readBody, Refusal } from "../answer";
import { type Platform } from "../platform-data";
import { prove } from "../trip-record";

const ADDRESS_VALID_SECONDS = 900;

/** Proof photos: an address for the upload, and the word that it has arrived. */
export function photosApi({ data, now }: Platform) {
  return new Hono<Signed>()
    .post("/v1/me/photos/upload-url", async (context) => {
      const request = await readBody(context, PhotoUploadRequestSchema);
      const driver = employeeOf(context);
      const { clientId, stopId } = request;
      const known = data.photos.get(clientId);
      if (known && (known.driver !== driver || known.request.stopId !== stopId)) {
        throw new Refusal(409, "conflict", "Another photo was recorded under this id");
      }
      if (!known) {
        const trip = data.findStop(stopId)?.trip;
        if (!trip) throw new Refusal(404, "not_found", "No such stop");
        data.tripOf(driver, trip.id);
        data.photos.set(clientId, { driver, request, bytes: null, confirmedAt: null });
      }
      const key = `photos/${stopId}/${clientId}.jpg`;
      const expires = now() + ADDRESS_VALID_SECONDS * 1000;
      return answer(PhotoUploadSchema, {
        clientId,
        key,
        url: `${new URL(context.req.url).origin}/storage/${key}?expires=${expires}`,
        contentType: "image/jpeg",
        expiresInSeconds: ADDRESS_VALID_SECONDS,
        confirmed: Boolean(known?.confirmedAt),
      });
    })
    .post("/v1/me/photos/:clientId/complete", (context) => {
      const { clientId } = check(PhotoClientParamsSchema, context.req.param());
      const photo = data.photos.get(clientId);
      if (photo?.driver !== employeeOf(context))
        throw new Refusal(404, "not_found", "No such photo of yours");
      const { stopId, stage, bytes } = photo.request;
      if (!photo.confirmedAt && photo.bytes?.length !== bytes) {
        throw new Refusal(409, "upload_missing", "The photo has not arrived");
      }
      photo.confirmedAt ??= new Date(now()).toISOString();
      const stop = data.findStop(stopId)?.stop;
      if (stop && stage === "delivery") prove(stop, { delivery_photo: "done" });
      return answer(PhotoConfirmSchema, { clientId, stopId, stage, bytes, confirmedAt: photo.confirmedAt });
    });
}

/** Takes the bytes. Like any file store it asks for no token, only for an address that still holds. */
export function photoStorage({ data, now }: Platform) {
  return new Hono().put("/storage/photos/:stopId/:file", async (context) => {
    const photo = data.photos.get(context.req.param("file").replace(/\.jpg$/, ""));
    const holds = Number(context.req.query("expires")) > now();
    const isJpeg = context.req.header("Content-Type") === "image/jpeg";
    if (!photo || !holds || !isJpeg) return context.text("Access denied", 403);
    const bytes = await context.req.arrayBuffer().catch(() => null);
    if (!bytes) return context.text("The upload broke off", 400);
    if (!photo.confirmedAt) photo.bytes = new Uint8Array(bytes);
    return context.body(null, 200);
  });
}
