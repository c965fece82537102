import { once } from "node:events";
import { type AddressInfo, connect, createServer } from "node:net";
import { Transform } from "node:stream";

/** Half of it on the way there, half on the way back. */
const delayMs = 400;

/** Puts a slow line before a service on this machine. Answers the address at its other end. */
export async function slowLineTo(url: string): Promise<string> {
  const server = createServer((client) => {
    const service = connect(Number(new URL(url).port), "127.0.0.1");
    for (const socket of [client, service]) socket.on("error", () => {}); // one end has hung up
    client.pipe(late()).pipe(service).pipe(late()).pipe(client);
  });
  server.listen(0, "127.0.0.1").unref();
  await once(server, "listening");
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

function late(): Transform {
  return new Transform({
    transform(chunk, _encoding, done) {
      setTimeout(() => this.push(chunk), delayMs / 2);
      done();
    },
    flush: (done) => void setTimeout(done, delayMs / 2),
  });
}
