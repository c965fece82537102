// `npm run dev`: the window on the development server, so that pages show each change at once.
import path from "node:path";
import { build } from "./build.mjs";
import { joinCloud } from "./local-cloud.mjs";
import { openWindow } from "./open-window.mjs";
import { installPackages, root } from "./packages.mjs";

installPackages();
const [deployment] = await Promise.all([build("cloud").then(joinCloud), build("host")]);
process.env.DEPLOYMENT = deployment;
const { createServer } = await import("vite");
const server = await createServer({
  configFile: path.join(root, "vite.config.ts"),
  server: { host: "127.0.0.1", port: 0 },
});
await server.listen();
const { port } = server.httpServer.address();
const code = await openWindow(deployment, { DEV_SERVER_URL: `http://127.0.0.1:${port}` });
await server.close();
process.exit(code);
