import crypto from "node:crypto";
import fs from "node:fs";
import net from "node:net";
import os from "node:os";
import path from "node:path";
import type { Dispose } from "#/base/lifetime";

type Arguments = readonly string[];

/**
 * Takes the lock of a user-data folder and answers what releases it. When another process holds the lock, hands the
 * arguments of our start over to it and answers nothing.
 */
export async function takeInstanceLock(
  userDataPath: string,
  argv: Arguments,
  onSecondStart: (argv: Arguments) => void,
): Promise<Dispose | undefined> {
  const key = crypto.createHash("sha256").update(path.resolve(userDataPath)).digest("hex").slice(0, 16);
  const address =
    process.platform === "win32"
      ? `\\\\.\\pipe\\zavik-ai-${key}`
      : path.join(os.tmpdir(), `zavik-ai-${key}.sock`); // the folder's own path may be too long for a socket
  for (let attempt = 0; attempt < 3; attempt++) {
    const server = await listen(address, onSecondStart);
    if (server) return () => void server.close();
    if (await handOver(address, argv)) return undefined;
    if (process.platform !== "win32") fs.rmSync(address, { force: true }); // left behind by a crash
  }
  return undefined;
}

function listen(address: string, onSecondStart: (argv: Arguments) => void): Promise<net.Server | undefined> {
  const server = net.createServer({ allowHalfOpen: true }, (socket) => {
    let text = "";
    socket.setEncoding("utf8").on("data", (part) => (text += part));
    socket.on("error", () => {});
    socket.on("end", () => {
      socket.end("taken");
      try {
        onSecondStart(JSON.parse(text) as Arguments);
      } catch {} // a stranger knocked
    });
  });
  server.unref();
  return new Promise((resolve, reject) => {
    server.once("error", (error: NodeJS.ErrnoException) => {
      if (error.code === "EADDRINUSE") resolve(undefined);
      else reject(error);
    });
    server.listen(address, () => resolve(server));
  });
}

function handOver(address: string, argv: Arguments): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = net.connect(address, () => socket.end(JSON.stringify(argv)));
    socket.resume();
    socket.on("end", () => resolve(true));
    socket.on("error", () => resolve(false));
  });
}
