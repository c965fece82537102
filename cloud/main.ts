import { homedir } from "node:os";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { startCloud } from "./start-cloud";

const { values } = parseArgs({
  options: {
    folder: { type: "string", default: join(homedir(), ".zavik-ai-cloud") },
    port: { type: "string", default: "27400" },
    "web-pages": { type: "string" },
  },
});

const cloud = await startCloud({
  folder: values.folder,
  basePort: Number(values.port),
  webPages: values["web-pages"],
}).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== "EADDRINUSE") throw error;
  console.error(`${error.message}: is the cloud running already?`);
  process.exit(1);
});
console.log(`The cloud is ready at ${cloud.controlURL}, its users at ${cloud.settings.webAppURL}/sign-in`);

for (const signal of ["SIGINT", "SIGTERM"] as const) {
  process.once(signal, () => void cloud.close().then(() => process.exit()));
}
