import { homedir } from "node:os";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { Leases } from "./leases";
import { startCloud } from "./start-cloud";

const { values } = parseArgs({
  options: {
    folder: { type: "string", default: join(homedir(), ".zavik-ai-cloud") },
    port: { type: "string", default: "27400" },
    "web-pages": { type: "string" },
    identity: { type: "string", default: "" },
  },
});

const leases = new Leases(values.identity, end);
// Whoever started us holds the first lease, until the channel to it breaks. Without one we go on until interrupted.
process.once("disconnect", leases.take());
const starting = startCloud({
  folder: values.folder,
  basePort: Number(values.port),
  webPages: values["web-pages"],
  leases,
}).catch((error: NodeJS.ErrnoException) => {
  // Windows keeps whole ranges of ports for itself, and refuses them with the code of a folder that is closed to us.
  if (error.syscall === "listen" && (error.code === "EADDRINUSE" || error.code === "EACCES")) {
    console.error(`${error.message}: is the cloud running already?`);
    process.exit(2);
  }
  if (error.code !== "EACCES" && error.code !== "EROFS" && error.syscall !== "mkdir") throw error;
  const variable = process.platform === "win32" ? "USERPROFILE" : "HOME";
  console.error(`The cloud keeps its state in a folder that can't be written: ${error.message}`);
  console.error(`Name another home folder in the variable ${variable}; then start again.`);
  process.exit(1);
});
for (const signal of ["SIGINT", "SIGTERM"] as const) process.once(signal, end);

const { controlURL, settings } = await starting;
console.log(`The cloud is ready at ${controlURL}, its users at ${settings.webAppURL}/sign-in`);
process.send?.(settings);

function end(): void {
  void starting.then((cloud) => cloud.close()).then(() => process.exit());
}
