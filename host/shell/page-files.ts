import { readFile } from "node:fs/promises";
import path from "node:path";
import { contentPolicy } from "#/contracts/content-policy";
import { type DeploymentSettings, deploymentScript } from "#/contracts/deployment";

/** The application's own pages. */
export interface Pages {
  /** What their origin is called. */
  readonly name: string;
  /** The folder that the build wrote. */
  readonly folder: string;
  readonly settings: DeploymentSettings;
}

const contentTypes = new Map([
  [".css", "text/css"],
  [".html", "text/html; charset=utf-8"],
  [".ico", "image/x-icon"],
  [".js", "text/javascript"],
  [".json", "application/json"],
  [".png", "image/png"],
  [".svg", "image/svg+xml"],
  [".ttf", "font/ttf"],
  [".wasm", "application/wasm"],
  [".webp", "image/webp"],
  [".woff", "font/woff"],
  [".woff2", "font/woff2"],
]);

/** Answers a request for one of the application's own pages. */
export async function pageFile({ folder, settings }: Pages, url: string): Promise<Response> {
  const { pathname } = new URL(url);
  if (pathname === "/deployment.js") return answer(pathname, deploymentScript(settings), settings);

  const content = await readInside(folder, pathname);
  if (content) return answer(pathname, content, settings);
  if (isBuilt(pathname)) return new Response("Not found", { status: 404 });
  // The address is a route within the page, which somebody has loaded anew.
  const page = await readInside(folder, "/index.html");
  return page
    ? answer("/index.html", page, settings)
    : new Response("The pages are not built", { status: 404 });
}

/**
 * Whoever has such a list can call nobody, also from a frame in which no script of ours has run: the browser ends its process.
 * All else is left to the content policy.
 */
const withoutCalls = { "Connection-Allowlist": '("*://*:*/*")' };

function answer(pathname: string, content: BodyInit, settings: DeploymentSettings): Response {
  return new Response(content, {
    headers: {
      "Content-Type": contentTypes.get(path.extname(pathname)) ?? "application/octet-stream",
      "Content-Security-Policy": contentPolicy(settings, pathname),
      "X-Content-Type-Options": "nosniff",
      ...(pathname.startsWith("/frames/") && withoutCalls),
      "Cache-Control": isBuilt(pathname) ? "public, max-age=31536000, immutable" : "no-cache",
    },
  });
}

/** The names of these files change with their content. */
const isBuilt = (pathname: string) => /^\/(assets|workers)\//.test(pathname);

async function readInside(folder: string, name: string): Promise<Uint8Array<ArrayBuffer> | undefined> {
  try {
    const root = path.resolve(folder) + path.sep;
    const file = path.join(root, decodeURIComponent(name));
    // An encoded slash passes the address parser, so "..%2f" could still lead out of the folder.
    return file.startsWith(root) ? new Uint8Array(await readFile(file)) : undefined;
  } catch {
    return undefined;
  }
}
