import { copyFileSync, readdirSync, rmSync } from "node:fs";
import { join } from "node:path";
import { type Files } from "../files";

/** SQLite needs real files; they can be moved within their folder. */
const DATABASE_FOLDER = "SQLite";

export interface SimulatedFiles {
  port: Files;
  /** The files by address; they outlive the process. */
  entries: Map<string, Entry>;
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
  /** Where the database files really lie. */
  databases: string;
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

  const isDatabase = (uri: string) => uri.startsWith(`file:///documents/${DATABASE_FOLDER}/`);
  const onDisk = (uri: string) => join(options.databases, nameOf(uri));
  const withDatabases: Files = {
    ...port,
    list: async (folder) => {
      if (folder !== DATABASE_FOLDER) return port.list(folder);
      const names = readdirSync(options.databases);
      return Promise.all(
        names.map(async (name) => ({ name, uri: await port.uri(folder, name), modifiedAt: null })),
      );
    },
    move: async (from, to) =>
      isDatabase(from) ? moveDatabase(onDisk(from), onDisk(to)) : port.move(from, to),
    remove: async (uri) => (isDatabase(uri) ? rmSync(onDisk(uri), { force: true }) : port.remove(uri)),
  };

  return {
    port: withDatabases,
    entries,
    capture: (bytes) => {
      const uri = `file:///cache/camera-${(captured += 1)}.jpg`;
      entries.set(uri, { bytes, modifiedAt: now() });
      return uri;
    },
    names: (folder) => inFolder(folder).map(([uri]) => nameOf(uri)),
  };
}

/** Moves a database by copying it, since connections that Node has not yet collected still hold the file itself. */
function moveDatabase(from: string, to: string): void {
  copyFileSync(from, to);
  rmSync(from);
}
