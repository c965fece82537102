/*
 * Drives the transport against a scripted service under fake timers, so that minutes of waiting,
 * lost connections and a changed clock pass at once and in a fixed order. The setup before each
 * test leaves a connection over which the first ping was answered. The tests then break it,
 * withhold answers or refuse new ones, move the time on, and look at how requests ended and how
 * many sockets were opened.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RequestError } from "#/pages/client/request-error";
import { JsonRpcWebSocketTransport } from "./json-rpc-transport";
import { TestSockets } from "./test-socket";

let service: TestSockets;
let transport: JsonRpcWebSocketTransport;

beforeEach(async () => {
  vi.useFakeTimers();
  for (const level of ["info", "warn", "error"] as const) vi.spyOn(console, level).mockReturnValue();
  service = new TestSockets();
  transport = new JsonRpcWebSocketTransport(async () => "ws://chat", {
    openSocket: service.open,
    minReconnectionDelay: 3000,
    maxRetries: 15,
  });
  await vi.advanceTimersByTimeAsync(10);
});
afterEach(() => {
  transport.dispose();
});

/** How a request has ended by now. */
function follow(request: Promise<unknown>): { outcome: unknown } {
  // Both endings are handled below, so an expected rejection isn't reported as unhandled, and a
  // test can look at a request without waiting for it.
  const followed = { outcome: "open" as unknown };
  request.then(
    (result) => (followed.outcome = result),
    (error: Error) => (followed.outcome = error.message),
  );
  return followed;
}

test("requests are numbered from 2 and wait through interim answers", async () => {
  const text = follow(transport.request("chat.generateText", { prompt: "Hi" }));
  await vi.advanceTimersByTimeAsync(0);
  expect(service.asked).toEqual([
    { jsonrpc: "2.0", id: 2, method: "ping" },
    { jsonrpc: "2.0", id: 3, method: "chat.generateText", params: { prompt: "Hi" } },
  ]);
  // The partial result "H" is dropped; the later frame has no done field and therefore settles the
  // request.
  service.current.tell({ id: 3, result: "H", done: false });
  await vi.advanceTimersByTimeAsync(0);
  expect(text.outcome).toBe("open");
  service.current.tell({ id: 3, result: "Hello" });
  await vi.advanceTimersByTimeAsync(0);
  expect(text.outcome).toBe("Hello");
});

test("a request outlives a lost connection for as long as it says", async () => {
  const lasting = follow(transport.request("chat.generateText", { prompt: "" }));
  const patient = follow(transport.request("chat.preloadSkills", undefined, { reconnectTimeoutMs: 180_000 }));
  // With 0 the deadline is the very moment of the loss, so the close itself rejects the request
  // and no later check is needed.
  const hasty = follow(transport.request("chat.getMountPoints", undefined, { reconnectTimeoutMs: 0 }));
  await vi.advanceTimersByTimeAsync(0);
  service.current.break();
  await vi.advanceTimersByTimeAsync(0);
  expect(hasty.outcome).toBe("Connection interrupted while waiting for chat.getMountPoints");
  // 175 s are within the 180 s of the patient request, and 10 s more are beyond them. That a
  // second socket has opened meanwhile doesn't lift the limit.
  await vi.advanceTimersByTimeAsync(175_000);
  expect([service.opened.length, patient.outcome]).toEqual([2, "open"]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(patient.outcome).toBe("Connection interrupted while waiting for chat.preloadSkills");
  expect(lasting.outcome).toBe("open");
  // 185 s and 420 s make 605 s: the default of 600 s for an answer, and 5 s in which the next
  // periodic check must come.
  await vi.advanceTimersByTimeAsync(420_000);
  expect(lasting.outcome).toBe("Request timeout: chat.generateText");
});

test("a request that was cut off isn't open for longer because the clock is set back", async () => {
  const request = follow(transport.request("chat.preloadSkills", undefined, { reconnectTimeoutMs: 10_000 }));
  await vi.advanceTimersByTimeAsync(10);
  service.current.break();
  // The clock goes back by an hour. The next check, up to 5 s later, finds it about 3595 s behind
  // the last check and moves the deadline back by as much. The 20 s below cover that delay, the 10
  // s of the request and the wait for one more check.
  vi.setSystemTime(Date.now() - 3_600_000);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(request.outcome).toBe("Connection interrupted while waiting for chat.preloadSkills");
});

test("reconnecting gives up after 15 retries, and begins anew when it is needed or the user is back", async () => {
  service.refusesConnections = true;
  service.current.break();
  const waiting = follow(transport.request("chat.preloadSkills"));
  const pauses: number[] = [];
  for (let since = Date.now(), count = 1; pauses.length < 4;) {
    await vi.advanceTimersByTimeAsync(10);
    // Time moves in steps of 10 ms, and a pause is noted only when another socket was opened.
    if (service.opened.length === count) continue;
    count = service.opened.length;
    pauses.push(Math.round((Date.now() - since) / 100) / 10);
    since = Date.now();
  }
  // Each pause is 1.3 times the one before: 3, 3.9, 5.07 and 6.591 s, rounded to tenths.
  expect(pauses).toEqual([3, 3.9, 5.1, 6.6]);
  await vi.advanceTimersByTimeAsync(600_000);
  // The first connection and 15 retries make 16 sockets. The request was never sent, so it gets
  // the message for those that wait.
  expect([service.opened.length, waiting.outcome]).toEqual([16, "WebSocket connection failed"]);

  service.refusesConnections = false;
  service.answers.set("chat.preloadSkills", () => ({ status: "ready" }));
  // After giving up, even a request that isn't urgent starts a new attempt.
  const second = follow(transport.request("chat.preloadSkills"));
  await vi.advanceTimersByTimeAsync(10);
  expect(second.outcome).toEqual({ status: "ready" });

  service.refusesConnections = true;
  service.current.break();
  await vi.advanceTimersByTimeAsync(600_000);
  service.refusesConnections = false;
  const connected = vi.fn();
  transport.events.on("connected", connected);
  transport.checkConnection();
  await vi.advanceTimersByTimeAsync(10);
  expect(connected).toHaveBeenCalledOnce();
});

test("what the user waits for doesn't wait for the next attempt to connect", async () => {
  service.refusesConnections = true;
  service.current.break();
  // Attempts come after about 3, 6.9, 12 and 18.6 s, so at 20 s the socket is pausing before the
  // next one.
  await vi.advanceTimersByTimeAsync(20_000);
  service.refusesConnections = false;
  const tried = service.opened.length;
  transport.request("chat.preloadSkills").catch(() => {});
  await vi.advanceTimersByTimeAsync(10);
  expect(service.opened).toHaveLength(tried);
  transport.request("chat.preloadSkills", undefined, { urgent: true }).catch(() => {});
  await vi.advanceTimersByTimeAsync(10);
  expect(service.opened).toHaveLength(tried + 1);
});

test("a connection that doesn't answer is opened anew", async () => {
  service.answers.delete("ping");
  // Nobody waits for anything, so nobody minds the silence.
  await vi.advanceTimersByTimeAsync(300_000);
  expect(service.opened).toHaveLength(1);
  transport.request("chat.refreshAllPackages").catch(() => {});
  // The next check comes within 5 s, finds the long silence now that a request is pending, and
  // sends a single ping, which fails after another 5 s.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(service.opened).toHaveLength(2);
  // A new one gets three chances, 5 s each, with a pause of 1 s between them.
  await vi.advanceTimersByTimeAsync(16_900);
  // Three pings and two pauses take 17 s, so the third socket opens about 27 s after the request,
  // within the 31.9 s that have passed.
  expect(service.opened).toHaveLength(3);
});

test("whoever is signed out is turned away once, and not again before something is asked", async () => {
  const resolveUrl = vi.fn().mockRejectedValue(new RequestError("Pod allocator request failed: 401", 401));
  const refused = new JsonRpcWebSocketTransport(resolveUrl, {
    openSocket: service.open,
    expectsFrames: () => true,
  });
  await vi.advanceTimersByTimeAsync(600_000);
  // Frames are expected here and none arrive, yet the periodic check leaves a signed-out socket
  // alone.
  expect(resolveUrl).toHaveBeenCalledOnce();
  const request = follow(refused.request("chat.preloadSkills"));
  await vi.advanceTimersByTimeAsync(600_000);
  expect([resolveUrl.mock.calls.length, request.outcome]).toEqual([2, "WebSocket connection failed"]);
  refused.dispose();
});
