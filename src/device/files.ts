import { Directory, File, Paths, UploadType } from "expo-file-system";

export interface StoredFile {
  name: string;
  uri: string;
  /** Epoch milliseconds, or null when the file system gives none. */
  modifiedAt: number | null;
}

/** The app's documents. A folder is a plain name; a file in it is reached by the uri handed out here. */
export interface Files {
  /** The uri that a file of this name has, whether it exists or not. Makes the folder when it is missing. */
  uri(folder: string, name: string): Promise<string>;
  list(folder: string): Promise<StoredFile[]>;
  /** Bytes, or null when there is no such file. */
  size(uri: string): Promise<number | null>;
  /** Takes a file from elsewhere (the camera's cache); replaces a file that is at the target. */
  move(from: string, to: string): Promise<void>;
  /** Does nothing when there is no such file. */
  remove(uri: string): Promise<void>;
  /** Sends the file's bytes as the body of a PUT and returns the HTTP status. */
  put(address: string, uri: string, contentType: string, signal: AbortSignal): Promise<number>;
  /** An address that an image view can show. */
  preview(uri: string): Promise<string>;
}

const directory = (folder: string) => {
  const found = new Directory(Paths.document, folder);
  found.create({ intermediates: true, idempotent: true });
  return found;
};

export const files: Files = {
  uri: async (folder, name) => new File(directory(folder), name).uri,
  list: async (folder) =>
    directory(folder)
      .list()
      .filter((entry) => entry instanceof File)
      .map((file) => ({ name: file.name, uri: file.uri, modifiedAt: file.modificationTime })),
  size: async (uri) => {
    const file = new File(uri);
    return file.exists ? file.size : null;
  },
  move: async (from, to) => {
    const target = new File(to);
    if (target.exists) target.delete();
    await new File(from).move(target);
  },
  remove: async (uri) => {
    const file = new File(uri);
    if (file.exists) file.delete();
  },
  put: async (address, uri, contentType, signal) => {
    const answer = await new File(uri).upload(address, {
      httpMethod: "PUT",
      uploadType: UploadType.BINARY_CONTENT,
      headers: { "Content-Type": contentType },
      sessionType: "foreground",
      signal,
    });
    return answer.status;
  },
  preview: async (uri) => uri,
};
