import { ignore } from "../async/ignore";
import { type DriverApi } from "../services/platform/driver-api";
import { DriverApiError, rejectionText, toSendError } from "../services/platform/outcomes";
import { errorText, SyncSendError } from "../services/sql/sync-queue";
import { type PhotoFiles } from "./photo-files";
import { type QueuedPhoto } from "./photos";
import { uploadAllowed } from "./upload-address";

/**
 * Brings one photo to the server: an address, the upload, the confirmation. A failed try starts over with a
 * fresh address; only a confirmed photo leaves the phone.
 */
export async function sendPhoto(
  photo: QueuedPhoto,
  api: Pick<DriverApi, "photoUploadUrl" | "photoComplete">,
  files: Pick<PhotoFiles, "size" | "upload" | "remove">,
  { apiBaseUrl }: { apiBaseUrl: string },
): Promise<void> {
  const { clientId, stopId, stage, capturedAt, lat, lng, accuracyM } = photo;
  const size = await files.size(photo.uri);
  // The size of the file itself, since the server takes only an upload of the announced length and the record may have
  // it wrong.
  const bytes = size || photo.bytes;
  const upload = await api
    .photoUploadUrl({ clientId, stopId, stage, bytes, capturedAt, lat, lng, accuracyM })
    .catch(failSending);
  if (!upload.confirmed) {
    if (!size) {
      throw new SyncSendError(
        "rejected",
        rejectionText("photo_missing", "The photo is no longer on this phone"),
      );
    }
    if (!uploadAllowed(upload.url, apiBaseUrl)) {
      throw new SyncSendError("retry", "Photo upload held back: the upload address is not secure");
    }
    await putFile(files, photo.uri, upload.url, upload.contentType);
    await api.photoComplete(clientId).catch(failConfirming);
  }
  await files.remove(photo.uri).catch(ignore);
}

async function putFile(
  files: Pick<PhotoFiles, "upload">,
  uri: string,
  address: string,
  contentType: string,
): Promise<void> {
  const status = await files.upload(address, uri, contentType).catch((error: unknown) => {
    throw new SyncSendError("retry", `Photo upload failed: ${errorText(error)}`, { stopsPass: true });
  });
  if (status < 200 || status > 299) throw new SyncSendError("retry", `Photo upload failed: HTTP ${status}`);
}

function failConfirming(error: unknown): never {
  if (error instanceof DriverApiError && error.code === "upload_missing") {
    throw new SyncSendError("retry", "The upload did not arrive; sending the photo again");
  }
  return failSending(error);
}

function failSending(error: unknown): never {
  throw toSendError(error);
}
