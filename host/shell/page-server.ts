/*
 * Passes each request to `pageFile` and copies its status, headers and body into the answer of a
 * Node server.
 */
import http from "node:http";
import type { AddressInfo } from "node:net";
import type { Disposable } from "#/base/lifetime";
import { pageFile, type Pages } from "./page-files";

/** Serves the application's pages on a free port of this machine. */
export async function startPageServer(pages: Pages): Promise<Disposable & { readonly port: number }> {
  const server = http.createServer((request, response) => {
    // Node gives only path and query; the host is there to make a full address and is not looked
    // at.
    pageFile(pages, `http://page${request.url}`)
      .then(async (answer) => {
        response.writeHead(answer.status, Object.fromEntries(answer.headers));
        response.end(new Uint8Array(await answer.arrayBuffer()));
      })
      .catch(() => response.writeHead(400).end()); // no address
  });
  await new Promise<void>((resolve, reject) => {
    // Port 0 lets the system choose a free one.
    server.once("error", reject).listen(0, "127.0.0.1", resolve);
  });
  return {
    port: (server.address() as AddressInfo).port,
    dispose() {
      server.close();
      // `close` alone would leave busy connections open.
      server.closeAllConnections();
    },
  };
}
