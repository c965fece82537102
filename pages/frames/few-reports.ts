// Whatever a document reports, on the console or by a fault, goes through the browser's own process, which falls behind
// when a page writes there all the time. Nobody reads more than the first of it.
export {};

let left = 1000;
const isOver = () => left-- <= 0;

const writing = ["debug", "dir", "dirxml", "error", "info", "log", "table", "trace", "warn"] as const;
for (const name of writing) {
  const write = console[name].bind(console);
  console[name] = (...said: unknown[]) => isOver() || write(...said);
}
for (const fault of ["error", "unhandledrejection"]) {
  addEventListener(fault, (event) => isOver() && event.preventDefault());
}
