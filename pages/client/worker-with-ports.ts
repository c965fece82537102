/** Asks a worker that answers many questions at once, each through a port of its own. One that fails is followed by another. */
export function workerWithPorts<Question, Answer>(
  create: () => Worker,
): (question: Question) => Promise<Answer> {
  let running: Worker | undefined;
  return (question) => {
    const worker = (running ??= create());
    return new Promise((resolve, reject) => {
      const { port1, port2 } = new MessageChannel();
      const fail = () => {
        running = undefined;
        reject(new Error("The worker could not start"));
      };
      worker.addEventListener("error", fail, { once: true });
      port1.onmessage = ({ data }) => {
        worker.removeEventListener("error", fail);
        port1.close();
        resolve(data as Answer);
      };
      worker.postMessage(question, [port2]);
    });
  };
}
