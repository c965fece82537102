let clerk: Worker | undefined;

/**
 * An address by which the page can show a file, as long as the page lives. Whoever makes one stands still until the browser
 * has noted it, and documents from outside can keep that busy. So a worker does it. It has to live on, since its addresses
 * go with it.
 */
export function fileAddress(file: Blob): Promise<string> {
  const worker = (clerk ??= new Worker(new URL("./file-address.worker.ts", import.meta.url), {
    type: "module",
  }));
  return new Promise((resolve, reject) => {
    const { port1, port2 } = new MessageChannel();
    const fail = () => {
      clerk = undefined;
      reject(new Error("The worker could not start"));
    };
    worker.addEventListener("error", fail, { once: true });
    port1.onmessage = ({ data }) => {
      worker.removeEventListener("error", fail);
      port1.close();
      resolve(data as string);
    };
    worker.postMessage(file, [port2]);
  });
}
