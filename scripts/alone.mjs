import crypto from "node:crypto";
import { once } from "node:events";
import fs from "node:fs";
import net from "node:net";
import os from "node:os";
import path from "node:path";
import { root } from "./root.mjs";

const name = `zavik-ai-${crypto.createHash("sha256").update(root).digest("hex").slice(0, 16)}`;
const systemNames = { win32: `\\\\.\\pipe\\${name}`, linux: `\0${name}` }; // these go with their process
const file = path.join(os.tmpdir(), `${name}.lock`);
const address = systemNames[process.platform] ?? file;

/** Does the work while no other process does any in this folder. The others hold a connection, which ends with it. */
export async function alone(work) {
  const others = new Set();
  const server = net.createServer((socket) => others.add(socket.on("error", () => {})));
  while (!(await opens(server))) await whenFree();
  try {
    return await work();
  } finally {
    server.close();
    for (const socket of others) socket.destroy();
  }
}

async function opens(server) {
  try {
    await once(server.listen(address), "listening");
    return true;
  } catch (error) {
    if (error.code !== "EADDRINUSE") throw error;
    return false;
  }
}

function whenFree() {
  return new Promise((resolve) => {
    const socket = net.connect(address, () =>
      console.log("Another command is at work here; waiting for it…"),
    );
    socket.resume().on("close", resolve);
    socket.on("error", (/** @type {NodeJS.ErrnoException} */ { code }) => {
      if (code === "ECONNREFUSED" && address === file) fs.rmSync(file, { force: true }); // left behind by a crash
    });
  });
}
