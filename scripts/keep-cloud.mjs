// Runs the local cloud for as long as somebody who needs it keeps a connection open.
import net from "node:net";

const users = new Set();
const server = net.createServer((socket) => {
  users.add(socket);
  socket
    .on("error", () => {})
    .on("close", () => {
      users.delete(socket);
      if (users.size === 0) process.kill(process.pid, "SIGTERM");
    });
});
server.listen(Number(process.env.KEEPER_PORT), "127.0.0.1");
await import("../out/cloud/main.mjs");
