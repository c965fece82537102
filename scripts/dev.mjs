// `npm run dev`: the window on the development server, so that pages show each change at once.
import fs from "node:fs";
import path from "node:path";
import { build } from "./build.mjs";
import { joinCloud } from "./local-cloud.mjs";
import { openWindow } from "./open-window.mjs";
import { root } from "./root.mjs";

// One signs in on a page in the browser, for which any earlier build will do.
const hasPages = fs.existsSync(path.join(root, "out/page/index.html"));
build("cloud", "host", ...(hasPages ? [] : ["pages"]));
const deployment = await joinCloud();
process.env.DEPLOYMENT = deployment;
const { createServer } = await import("vite");
const server = await createServer({
  configFile: path.join(root, "vite.config.ts"),
  server: { host: "127.0.0.1", port: 0 },
});
await server.listen();
const [DEV_SERVER_URL] = server.resolvedUrls?.local ?? [];
const code = await openWindow(deployment, { DEV_SERVER_URL });
await server.close();
process.exit(code);
