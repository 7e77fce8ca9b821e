// A development aid: a small stand-in for the company's platform, so that the whole app runs on one machine.
import "./quiet";
import { createReadStream, existsSync, statSync } from "node:fs";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { type AddressInfo } from "node:net";
import { extname, join, normalize } from "node:path";
import { type Duplex } from "node:stream";
import { pathToFileURL } from "node:url";
import { getRequestListener } from "@hono/node-server";
import { startBundler } from "./bundler";
import { createPlatform } from "./platform";
import { createSignIn } from "./sign-in";

/**
 * Extensions missing here are sent as application/octet-stream.
 */
const types: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json",
  ".wasm": "application/wasm",
  ".ttf": "font/ttf",
  ".png": "image/png",
  ".ico": "image/x-icon",
};

/** Sends a file of the browser build; every address that is no file is a page of the app. */
function sendFile(folder: string, request: IncomingMessage, response: ServerResponse): void {
  const path = new URL(request.url ?? "/", "http://localhost").pathname;
  // The pathname starts with a slash, so normalize drops any ".." at its root: "/..%2Fa" becomes
  // "/a" before it is joined to the folder. A malformed escape throws, and the request then ends
  // with status 500.
  const asked = join(folder, normalize(decodeURIComponent(path)));
  const isFile = existsSync(asked) && statSync(asked).isFile();
  // A page such as /tasks has no file of its own; it gets index.html, and the app's router takes
  // over in the browser.
  const file = isFile ? asked : join(folder, "index.html");
  response.setHeader("Content-Type", types[extname(file)] ?? "application/octet-stream");
  response.setHeader(
    "Cache-Control",
    path.startsWith("/_expo/") ? "max-age=31536000, immutable" : "no-cache",
  );
  createReadStream(file).pipe(response);
}

/** The page that shows the app in a phone's size. */
function sendPhone(response: ServerResponse): void {
  response.setHeader("Content-Type", types[".html"]!);
  // The path is relative, so the process has to be started in the project's root folder; the same
  // holds for dist/web.
  createReadStream("standin/phone.html").pipe(response);
}

/** Where the app's pages and files come from: a build or the bundler. */
export interface AppSource {
  answer(request: IncomingMessage, response: ServerResponse): unknown;
  /**
   * Only a source that needs upgraded connections has this; a finished build leaves it out.
   */
  connect?(request: IncomingMessage, page: Duplex): void;
}

export const builtApp = (folder: string): AppSource => ({
  answer: (request, response) => sendFile(folder, request, response),
});

export interface RunningPlatform extends Pick<ReturnType<typeof createPlatform>, "data" | "misbehave"> {
  address: string;
  close(): Promise<void>;
}

/** Serves the app, the API and the sign-in service on one loopback port. */
export async function startPlatform(options: { port: number; app: AppSource }): Promise<RunningPlatform> {
  // The server listens before the platform is made, because the sign-in service needs the final
  // address.
  const server = createServer();
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(options.port, "127.0.0.1", resolve);
  });
  // Reads the port back from the server: with port 0 the system picks a free one, and the option
  // would still say 0.
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const signIn = await createSignIn(address);
  const platform = createPlatform({
    now: Date.now,
    random: Math.random,
    readToken: signIn.readToken,
    stubTokens: process.env.EXPO_PUBLIC_AUTH_MODE === "stub",
  });
  const api = getRequestListener((request) => platform.fetch(request));

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? "/", address);
    // SQLite in the browser needs shared memory, which pages get only with these two.
    response.setHeader("Cross-Origin-Opener-Policy", "same-origin");
    // Both headers are set before the request is passed on, so sign-in, API and app answers carry
    // them alike.
    response.setHeader("Cross-Origin-Embedder-Policy", "credentialless");
    // A true result means that the sign-in service has taken the request, so nothing else may
    // write to the response.
    if (await signIn.handle(request, response, url)) return;
    // The slash after the name is required: /v1/visits goes to the API, while a bare /v1 falls
    // through to the app.
    if (/^\/(v1|storage)\//.test(url.pathname)) await api(request, response);
    else if (url.pathname === "/phone") sendPhone(response);
    else await options.app.answer(request, response);
  }
  // The server ignores the promise of its listener, so failures have to be caught here or the
  // request would hang.
  server.on("request", (request, response) => {
    answer(request, response).catch((error: unknown) => {
      console.error(error);
      // The status can no longer change once the headers are out; then the response is only ended.
      if (!response.headersSent) response.statusCode = 500;
      response.end();
    });
  });

  if (options.app.connect) server.on("upgrade", options.app.connect);

  return {
    address,
    data: platform.data,
    misbehave: platform.misbehave,
    close: () =>
      new Promise((resolve) => {
        // close stops new connections but waits for the open ones. Idle keep-alive connections
        // would delay it, so they are cut right after.
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

async function main(command: "start" | "live"): Promise<void> {
  process.on("unhandledRejection", console.error);
  const port = Number(process.env.PORT ?? 4100);
  // The live command serves from the bundler, the other one from the finished build in dist/web.
  const bundler = command === "live" ? await startBundler() : null;
  try {
    const { address } = await startPlatform({ port, app: bundler ?? builtApp("dist/web") });
    // The address is printed only when the bundler is ready; with a build there is nothing to wait
    // for.
    await bundler?.ready;
    console.log(`\nThe app is at ${address}/phone\n`);
  } catch (error) {
    // With the default port taken, the hint reads PORT=4101. Other errors are printed whole, and
    // both cases exit with status 1.
    const isTaken = (error as NodeJS.ErrnoException).code === "EADDRINUSE";
    console.error(isTaken ? `Port ${port} is taken. Try PORT=${port + 1} npm run ${command}` : error);
    process.exit(1);
  }
}

// Starts only when run as a script, so a module that imports startPlatform does not open a server
// by doing so.
if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href) {
  void main(process.argv.includes("--live") ? "live" : "start");
}
