import { spawn } from "node:child_process";
import { once } from "node:events";
import { type IncomingMessage } from "node:http";
import { type AddressInfo, connect, createServer } from "node:net";
import { createInterface } from "node:readline";
import { type Duplex, pipeline } from "node:stream";
import { setTimeout as wait } from "node:timers/promises";
import { getRequestListener } from "@hono/node-server";
import { proxy } from "hono/proxy";
import { browserSettings } from "../scripts/build-web";

/** Expo's bundler: it makes the app from the sources as they are, and brings each saved change to the open page. */
export async function startBundler() {
  const port = await freePort();
  const address = `http://127.0.0.1:${port}`;
  const expo = spawn("node_modules/.bin/expo", ["start", "--localhost", "--port", String(port)], {
    env: {
      ...process.env,
      ...browserSettings,
      // Off, since with CI set the bundler doesn't watch the sources for changes.
      CI: "false",
      EXPO_OFFLINE: "1",
      EXPO_NO_TELEMETRY: "1",
      // Keeps the bundler from fetching a debugger for phones and from announcing itself in the local network.
      EXPO_UNSTABLE_HEADLESS: "1",
    },
    stdio: ["ignore", "pipe", "inherit"],
  });
  // Prints what the bundler says of faulty sources, but not its own address, since the app has no platform there.
  createInterface(expo.stdout).on("line", (line) => {
    if (!line.includes(`localhost:${port}`)) console.log(line);
  });
  expo.once("exit", () => process.exit(1));
  process.once("exit", () => expo.kill());
  // A signal must become an ordinary exit, since only that ends the bundler (above).
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.once(signal, () => process.exit());

  async function isReady(): Promise<void> {
    while (!(await fetch(`${address}/status`).catch(() => null))) await wait(200);
  }

  return {
    ready: isReady(),
    answer: getRequestListener((request) => {
      const { pathname, search } = new URL(request.url);
      return proxy(address + pathname + search, request);
    }),
    /** The page hears of changes through a socket. */
    connect({ url, rawHeaders }: IncomingMessage, page: Duplex): void {
      const bundler = connect(port, "127.0.0.1");
      const headers = rawHeaders.map((text, index) => text + (index % 2 ? "\r\n" : ": "));
      bundler.write(`GET ${url} HTTP/1.1\r\n${headers.join("")}\r\n`);
      pipeline(page, bundler, page, () => undefined);
    },
  };
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}
