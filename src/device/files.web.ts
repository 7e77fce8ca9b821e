import { fallBackTo, ignore } from "../async/ignore";
import { type Files } from "./files";

/** The browser's private file system stands in for the documents folder; a uri reads "opfs:folder/name". */
const scheme = "opfs:";

const directory = async (folder: string) =>
  (await navigator.storage.getDirectory()).getDirectoryHandle(`documents-${folder}`, { create: true });

async function handle(uri: string, create = false): Promise<FileSystemFileHandle | null> {
  const [folder, name] = uri.slice(scheme.length).split("/");
  if (!uri.startsWith(scheme) || !folder || !name) return null;
  return (await directory(folder)).getFileHandle(name, { create }).catch(fallBackTo(null));
}

async function read(uri: string): Promise<Blob | null> {
  const file = await handle(uri);
  return file ? file.getFile() : null;
}

async function required(uri: string): Promise<Blob> {
  const file = await read(uri);
  if (!file) throw new Error("The file does not exist");
  return file;
}

export const files: Files = {
  uri: async (folder, name) => `${scheme}${folder}/${name}`,
  list: async (folder) => {
    const found = [];
    for await (const entry of (await directory(folder)).values()) {
      if (entry.kind !== "file") continue;
      const { lastModified } = await (entry as FileSystemFileHandle).getFile();
      found.push({ name: entry.name, uri: `${scheme}${folder}/${entry.name}`, modifiedAt: lastModified });
    }
    return found;
  },
  size: async (uri) => (await read(uri))?.size ?? null,
  move: async (from, to) => {
    const bytes = from.startsWith(scheme) ? await required(from) : await (await fetch(from)).blob();
    const target = await handle(to, true);
    if (!target) throw new Error("The file can't be written");
    const writer = await target.createWritable();
    await writer.write(bytes);
    await writer.close();
    await files.remove(from);
  },
  remove: async (uri) => {
    if (uri.startsWith("blob:")) URL.revokeObjectURL(uri);
    const [folder, name] = uri.slice(scheme.length).split("/");
    if (!uri.startsWith(scheme) || !folder || !name) return;
    await (await directory(folder)).removeEntry(name).catch(ignore);
  },
  put: async (address, uri, contentType, signal) => {
    const body = await required(uri);
    const answer = await fetch(address, {
      method: "PUT",
      body,
      headers: { "Content-Type": contentType },
      signal,
    });
    return answer.status;
  },
  preview: async (uri) => (uri.startsWith(scheme) ? URL.createObjectURL(await required(uri)) : uri),
};
