/*
 * Runs the telemetry service against a temporary folder and a fake shell, and judges it by the
 * events that reach a recording client and by the files it leaves behind. The setup must come
 * before a service is built, because the service takes its folder from the shell's app. One test
 * swaps the recorder for the real client and a local HTTP server, to see what goes over the wire.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import http from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { gunzipSync } from "node:zlib";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FakeShell } from "../shell/fake";
import type { EventClient } from "./event-client";
import { TelemetryService } from "./telemetry-service";

let folder: string;
let shell: FakeShell;
let sent: Parameters<EventClient["capture"]>[0][];
beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), "telemetry-"));
  // The table of cases below writes its files before any service exists, so the folder must
  // already be there.
  mkdirSync(path.join(folder, "telemetry"));
  shell = new FakeShell({ userDataPath: folder });
  sent = [];
});
afterEach(() => {
  shell.dispose();
  rmSync(folder, { recursive: true });
});

const fileOf = (name: string) => path.join(folder, "telemetry", name);

function startService(options: Partial<ConstructorParameters<typeof TelemetryService>[0]> = {}) {
  return new TelemetryService({
    app: shell.app,
    appCommit: "0123456789abcdef0123456789abcdef01234567",
    destination: { url: "http://telemetry.test", key: "key" },
    environment: {},
    // The options are spread after these defaults, so even an explicit undefined replaces one:
    // that is how one test gets the real client and another has no destination.
    createClient: async () => ({ capture: (event) => sent.push(event), shutdown: async () => {} }),
    ...options,
  });
}

// Each row gives the environment, the text of the settings file (undefined for no file) and the
// expected reason. With both variables set, `do_not_track` is the reason, because that variable is
// looked at first.
test.each([
  [{}, undefined, undefined],
  [{ DO_NOT_TRACK: "false", ZAVIK_AI_TELEMETRY_DISABLED: " No " }, '{"enabled": true}', undefined],
  [{ DO_NOT_TRACK: "1", ZAVIK_AI_TELEMETRY_DISABLED: "1" }, '{"enabled": true}', "do_not_track"],
  [{ ZAVIK_AI_TELEMETRY_DISABLED: "yes" }, '{"enabled": true}', "env_var"],
  [{}, '{"enabled": false}', "settings"],
  [{}, "true", "settings"],
  [{}, "null", "settings"],
  [{}, '{"enabled": "yes"}', "settings"],
  [{}, '{"enabled"', "settings"],
])(
  "with %j and the settings %s, telemetry is disabled by %s",
  async (environment, settings, disabledReason) => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    if (settings) writeFileSync(fileOf("settings.json"), settings);
    // An id from an earlier run shows that a disabled service deletes it, and not merely that it
    // makes none.
    writeFileSync(fileOf("device-id"), "old");
    const service = startService({ environment });
    const status = disabledReason ? { enabled: false, disabledReason } : { enabled: true };
    expect(await service.getStatus()).toEqual(status);
    await service.capture("signin_started", { method: "browser" });
    expect(sent.length).toBe(disabledReason ? 0 : 1);
    expect(existsSync(fileOf("device-id"))).toBe(!disabledReason);
  },
);

test("the id of an installation lasts until telemetry is switched off, even while an event is under way", async () => {
  const capture = (service: TelemetryService) => service.capture("signin_started", { method: "browser" });
  const first = startService();
  expect(await first.isFirstRun()).toBe(true);
  await capture(first);
  const second = startService();
  expect(await second.isFirstRun()).toBe(false);
  await capture(second);

  // The three calls queue up in this order: the first event still goes out under the old id, the
  // switch-off deletes that id, and the last event finds telemetry disabled. So this line adds one
  // event to `sent`, not two.
  await Promise.all([capture(second), second.setEnabled(false), capture(second)]);
  expect(existsSync(fileOf("device-id"))).toBe(false);
  expect(readFileSync(fileOf("settings.json"), "utf8")).toBe('{\n  "enabled": false\n}');
  expect(await second.getStatus()).toEqual({ enabled: false, disabledReason: "settings" });
  await second.setEnabled(true);
  await capture(second);

  const ids = sent.map(({ distinctId }) => distinctId);
  // The first three events come from two services that read the same id from the file. The fourth
  // follows the switch-off, so its id is new.
  expect(ids).toEqual([ids[0], ids[0], ids[0], ids[3]]);
  expect(ids[3]).not.toBe(ids[0]);
});

test("an event reaches the address of the settings, with what describes this program", async () => {
  let received: unknown;
  const server = http.createServer(async (request, response) => {
    const chunks = await request.toArray();
    received = JSON.parse(gunzipSync(Buffer.concat(chunks as Buffer[])).toString());
    response.end('{"results":{}}');
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const service = startService({ destination: { url, key: "key" }, createClient: undefined });
  await service.capture("app_quit", { reason: "user", session_duration_ms: 2000 });
  // A single event would wait for 19 more or for a minute to pass. The shutdown makes the client
  // send it now.
  await service.scheduleShutdown();
  await vi.waitFor(() => expect(received).toBeDefined());
  server.close();
  const properties = {
    $ip: "",
    $geoip_disable: true,
    surface: "deva-diduded",
    app_version: "1.0.0",
    os: "win32",
    os_version_major: "10",
    locale: "en-US",
    is_packaged: true,
    reason: "user",
    session_duration_ms: 2000,
  };
  // A partial match, since the ids in the event are random.
  expect(received).toMatchObject({ batch: [{ event: "app_quit", properties }] });
});

test("without an address nothing is sent", async () => {
  await startService({ destination: undefined }).capture("signin_started", { method: "browser" });
  expect(sent).toEqual([]);
});
