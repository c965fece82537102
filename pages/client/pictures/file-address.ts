import { workerWithPorts } from "../worker-with-ports";

/**
 * An address by which the page can show a file, as long as the page lives. Whoever makes one stands still until the browser
 * has noted it, and documents from outside can keep that busy. So a worker does it. It has to live on, since its addresses
 * go with it.
 */
export const fileAddress = workerWithPorts<Blob, string>(
  () => new Worker(new URL("./file-address.worker.ts", import.meta.url), { type: "module" }),
);
