import fs from "node:fs";
import path from "node:path";
import { tryParseJson } from "#/base/json";
import { fieldsOf } from "#/base/read-fields";
import { sleep } from "#/base/sleep";
import { browserFeatures, unwantedFeature } from "./browser-features";
import { DevTools } from "./devtools";

export interface BrowserOptions {
  readonly program: string;
  readonly profile: string;
  /** What the first window shows until its page is loaded. */
  readonly firstPage: string;
  readonly width: number;
  readonly height: number;
  readonly webSecurity: boolean;
  readonly headless: boolean;
  readonly debuggingPort: number | undefined;
  /** More of the browser's own switches. */
  readonly switches: readonly string[];
  /** Addresses that this machine answers, such as `{ "name.localhost:80": "127.0.0.1:1234" }`. */
  readonly hosts: Readonly<Record<string, string>>;
}

export function startBrowser(options: BrowserOptions): DevTools {
  writePreferences(options.profile);
  const hostRules = Object.entries(options.hosts).map(([from, to]) => `MAP ${from} ${to}`);
  const args = [
    `--user-data-dir=${options.profile}`,
    `--app=${options.firstPage}`,
    `--window-size=${options.width},${options.height}`,
    `--host-resolver-rules=${hostRules.join()}`,
    "--no-first-run",
    "--no-default-browser-check",
    "--disable-background-networking",
    "--disable-component-update",
    "--disable-sync",
    "--disable-quic",
    // A document could ask any host by "prerender" links, past its content policy and the preferences below.
    `--enable-features=${browserFeatures},NoStatePrefetchHoldback`,
    // The last of these would show a white window between the first page and ours.
    `--disable-features=${unwantedFeature},Translate,MediaRouter,LimitCrossOriginNonActivatedPaintHolding`,
    "--deny-permission-prompts",
    "--log-level=3", // or it writes down all that documents report, and falls behind
    "--password-store=basic",
    "--test-type", // hides a bar across the window that warns of the rules above
    ...options.switches,
  ];
  if (!options.webSecurity) args.push("--disable-web-security");
  if (process.getuid?.() === 0) args.push("--no-sandbox"); // it won't start with one
  // Nobody speaks to a window that nobody sees, so its microphone hears a sample.
  if (options.headless) args.push("--headless=new", "--disable-gpu", "--use-fake-device-for-media-stream");
  if (options.debuggingPort !== undefined) args.push(`--remote-debugging-port=${options.debuggingPort}`);
  return new DevTools(options.program, args);
}

/** A browser whose host was killed ends too, but has things to write before it lets go of its profile. */
export async function waitForProfile(profile: string): Promise<void> {
  const end = Date.now() + 10_000;
  while (isInUse(profile) && Date.now() < end) await sleep(50);
}

function isInUse(profile: string): boolean {
  try {
    // It names the machine and the process.
    const owner = fs.readlinkSync(path.join(profile, "SingletonLock"));
    return process.kill(Number(owner.split("-").at(-1)), 0);
  } catch {
    return false;
  }
}

/**
 * A new profile refuses cookies of other sites, as which every service counts here; Electron never refuses them. And any
 * profile looks up and greets the hosts that a document names as its next ones, past its content policy: a document could
 * tell them in such a name what it knows.
 */
function writePreferences(profile: string): void {
  const file = path.join(profile, "Default/Preferences");
  const known = fieldsOf(fs.existsSync(file) && tryParseJson(fs.readFileSync(file, "utf8")));
  const preferences = {
    ...known,
    profile: { ...fieldsOf(known["profile"]), cookie_controls_mode: 0 },
    net: { ...fieldsOf(known["net"]), network_prediction_options: 2 },
  };
  fs.mkdirSync(path.dirname(file), { recursive: true });
  fs.writeFileSync(file, JSON.stringify(preferences));
}
