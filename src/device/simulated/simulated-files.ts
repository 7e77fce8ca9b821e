import { type Files } from "../files";

export interface SimulatedFiles {
  port: Files;
  /** Puts a file where the camera would: outside the documents, to be moved in. */
  capture(bytes: Uint8Array): string;
  names(folder: string): string[];
}

interface Entry {
  bytes: Uint8Array;
  modifiedAt: number;
}

/** A documents folder in memory that outlives the simulated process. */
export function createSimulatedFiles(options: {
  now: () => number;
  fetch: typeof fetch;
  mayWrite: () => boolean;
}): SimulatedFiles {
  const { now, mayWrite } = options;
  const entries = new Map<string, Entry>();
  let captured = 0;
  const inFolder = (folder: string) =>
    [...entries].filter(([uri]) => uri.startsWith(`file:///documents/${folder}/`));
  const nameOf = (uri: string) => uri.slice(uri.lastIndexOf("/") + 1);

  const port: Files = {
    uri: async (folder, name) => `file:///documents/${folder}/${name}`,
    list: async (folder) =>
      inFolder(folder).map(([uri, { modifiedAt }]) => ({ uri, name: nameOf(uri), modifiedAt })),
    size: async (uri) => entries.get(uri)?.bytes.length ?? null,
    move: async (from, to) => {
      const entry = entries.get(from);
      if (!entry) throw new Error("The file does not exist");
      if (!mayWrite()) throw new Error("No space left on device");
      entries.delete(from);
      entries.set(to, entry);
    },
    remove: async (uri) => void entries.delete(uri),
    put: async (address, uri, contentType, signal) => {
      const entry = entries.get(uri);
      if (!entry) throw new Error("The file does not exist");
      const answer = await options.fetch(address, {
        method: "PUT",
        headers: { "Content-Type": contentType },
        body: new Uint8Array(entry.bytes),
        signal,
      });
      return answer.status;
    },
    preview: async (uri) => uri,
  };

  return {
    port,
    capture: (bytes) => {
      const uri = `file:///cache/camera-${(captured += 1)}.jpg`;
      entries.set(uri, { bytes, modifiedAt: now() });
      return uri;
    },
    names: (folder) => inFolder(folder).map(([uri]) => nameOf(uri)),
  };
}
