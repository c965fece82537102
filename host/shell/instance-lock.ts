import crypto from "node:crypto";
import fs from "node:fs";
import net from "node:net";
import os from "node:os";
import path from "node:path";
import type { Dispose } from "#/base/lifetime";

type Arguments = readonly string[];

/**
 * Takes the lock of a user-data folder and answers what releases it. When another process holds the lock, hands the
 * arguments of our start over to it and answers nothing. A holder that is about to end takes none: then we wait for it.
 */
export async function takeInstanceLock(
  userDataPath: string,
  argv: Arguments,
  takeOver: (argv: Arguments) => boolean,
): Promise<Dispose | undefined> {
  const key = crypto.createHash("sha256").update(path.resolve(userDataPath)).digest("hex").slice(0, 16);
  const address =
    process.platform === "win32"
      ? `\\\\.\\pipe\\zavik-ai-${key}`
      : path.join(os.tmpdir(), `zavik-ai-${key}.sock`); // the folder's own path may be too long for a socket
  for (;;) {
    const release = await listen(address, takeOver);
    if (release) return release;
    if (await handOver(address, argv)) return undefined;
  }
}

function listen(address: string, takeOver: (argv: Arguments) => boolean): Promise<Dispose | undefined> {
  const waiting = new Set<net.Socket>();
  const server = net.createServer({ allowHalfOpen: true }, (socket) => {
    let text = "";
    socket.setEncoding("utf8").on("data", (part) => (text += part));
    socket.on("error", () => {});
    socket.on("end", () => {
      try {
        if (takeOver(JSON.parse(text) as Arguments)) socket.end("taken");
        else waiting.add(socket);
      } catch {
        socket.destroy(); // a stranger knocked
      }
    });
  });
  const release = () => {
    server.close();
    for (const socket of waiting) socket.destroy();
  };
  server.unref();
  return new Promise((resolve, reject) => {
    server.once("error", (error: NodeJS.ErrnoException) => {
      if (error.code === "EADDRINUSE") resolve(undefined);
      else reject(error);
    });
    server.listen(address, () => resolve(release));
  });
}

/** Answers whether the arguments were taken, once the holder has said so or has gone. */
function handOver(address: string, argv: Arguments): Promise<boolean> {
  return new Promise((resolve, reject) => {
    let answer = "";
    const socket = net.connect(address, () => socket.end(JSON.stringify(argv)));
    socket.setEncoding("utf8").on("data", (part) => (answer += part));
    socket.on("error", ({ code }: NodeJS.ErrnoException) => {
      if (code === "ECONNREFUSED") fs.rmSync(address, { force: true }); // left behind by a crash
      if (code === "EACCES") reject(new Error(`${address} belongs to another user`));
    });
    socket.on("close", () => resolve(answer === "taken"));
  });
}
