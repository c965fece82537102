/*
 * Tests the service channel from end to end, with a small kitchen service behind an in-memory
 * transport that passes incoming data through JSON. Each test gets a fresh, started server with
 * the service registered, and connects the clients it needs through `connect`, which also notes
 * them for disposal. The cases cover calls, errors, names that can't be called, events both ways,
 * calls from service to client, registration and waiting for a server.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ConnectionClientAdapter } from "./client-adapter";
import { ConnectionClient } from "./connection-client";
import { ConnectionServer } from "./connection-server";
import { ConnectionService } from "./connection-service";
import { ServiceNotFoundError } from "./error-transport";
import type { ClientId, EventFrame } from "./frames";
import { MemoryClientAdapter, MemoryServerAdapter } from "./memory-transport";
import type { ServiceEvents, ServiceId } from "./service-id";

interface Kitchen {
  readonly serverEvents: ServiceEvents<{ served: { dish: string } }>;
  order(...args: unknown[]): Promise<unknown>;
  fail(kind: string): Promise<never>;
}
const kitchenId: ServiceId<Kitchen> = "test/kitchen";

class KitchenService extends ConnectionService<{ served: { dish: string } }> implements Kitchen {
  constructor() {
    super(kitchenId);
  }

  async order(...args: unknown[]) {
    // Read before the `await`, since the base class clears the caller as soon as this method has
    // returned its promise.
    const caller = this.callerId;
    await Promise.resolve();
    // Makes the two kinds of nothing visible in text: undefined becomes "undefined", and null
    // becomes "object".
    return args.length ? { caller, args: args.map((argument) => argument ?? typeof argument) } : undefined;
  }

  async fail(kind: string): Promise<never> {
    if (kind === "text") throw "burnt";
    if (kind === "nothing") throw undefined;
    const error = new TypeError("too hot", { cause: new RangeError("300") });
    let recipe: unknown = "soup";
    // Each level holds the one below twice. Written out without regard to sharing, 40 levels would
    // give 2^40 leaves, about a million million, so this test ends only if shared pieces are
    // copied once.
    for (let level = 0; level < 40; level++) recipe = [recipe, recipe];
    Object.assign(error, { code: "E_HEAT", errors: [{ at: "stove" }], self: error, stir: () => {}, recipe });
    throw error;
  }
}

/** Like a real transport it carries text, so that what can't cross a border is lost here too. */
class TextServerAdapter extends MemoryServerAdapter {
  override async receiveInvocation(...call: Parameters<MemoryServerAdapter["receiveInvocation"]>) {
    const [clientId, serviceName, method, args] = call;
    // Both ways cross as text. Undefined within an array would become null here, so absent
    // arguments survive only because they are encoded beforehand.
    return overWire(await super.receiveInvocation(clientId, serviceName, method, overWire(args)));
  }

  override receive(clientId: ClientId, serviceName: string, frame: EventFrame): void {
    super.receive(clientId, serviceName, overWire(frame));
  }
}
const overWire = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T;

let adapter: TextServerAdapter;
let server: ConnectionServer;
let service: KitchenService;
let clients: ConnectionClient[];

function connect(clientId: ClientId): ConnectionClient {
  const client = new ConnectionClient(new MemoryClientAdapter(clientId, adapter));
  client.start();
  clients.push(client);
  return client;
}

beforeEach(() => {
  adapter = new TextServerAdapter();
  server = new ConnectionServer(adapter);
  server.start();
  server.registerService((service = new KitchenService()));
  clients = [];
});
afterEach(() => {
  // Clients go before the server, while the adapter they are connected to is still in use.
  for (const client of clients) client.dispose();
  server.dispose();
});

test("a call arrives with its absent arguments and its caller, and answers what the method answers", async () => {
  const kitchen = connect(7).use(kitchenId);
  expect(await kitchen.order("soup", undefined, null)).toEqual({
    caller: 7,
    args: ["soup", "undefined", "object"],
  });
  expect(await kitchen.order()).toBeUndefined();
  // Reading a method twice gives the same function, so it can be compared by identity.
  expect(Reflect.get(kitchen, "order")).toBe(Reflect.get(kitchen, "order"));
});

test("errors arrive as what they were", async () => {
  const kitchen = connect(1).use(kitchenId);
  const error = await kitchen.fail("error").catch((thrown: unknown) => thrown);
  expect(error).toBeInstanceOf(TypeError);
  const fields = { code: "E_HEAT", errors: [{ at: "stove" }], self: "[circular]" };
  expect(error).toMatchObject({ message: "too hot", ...fields });
  // The stack is the one from the service's side, not that of the place where the error was
  // rebuilt.
  expect((error as Error).stack).toContain("KitchenService.fail");
  // `resultOf` puts the origin of the call in place of the cause that was thrown, here the
  // RangeError "300".
  expect((error as Error).cause).toEqual(
    new Error("[zavik-connection]: invoke error on service: test/kitchen, method: fail"),
  );
  // What isn't an error is thrown as it is; undefined gets a substitute, as the reply would
  // otherwise look like a success.
  await expect(kitchen.fail("text")).rejects.toBe("burnt");
  await expect(kitchen.fail("nothing")).rejects.toThrow("Failed without an error");
});

// Each name fails for its own reason: "cook" doesn't exist, "name" is a string, and the others are
// found on every object or begin with "__".
test.each(["cook", "name", "constructor", "toString", "hasOwnProperty", "__proto__", "__invokeMethod"])(
  "%s is no method that a client can call",
  async (method) => {
    // The arguments fit `__invokeMethod`: if that name were reachable, it would run `order` and
    // the call would succeed.
    const call = connect(1).use(kitchenId).invoke(method, "order", [], 1);
    await expect(call).rejects.toThrow(`Method: ${method} not found in service: test/kitchen`);
    await expect(call).rejects.toBeInstanceOf(ServiceNotFoundError);
  },
);

test("events reach one client or all, and the service learns who sent one", async () => {
  const heard: string[] = [];
  for (const id of ["a", "b"]) {
    const { serverEvents } = connect(id).use(kitchenId);
    serverEvents.on("served", ({ dish }) => heard.push(`${id}: ${dish}`));
  }
  service.send("served", { dish: "soup" });
  service.send("served", { dish: "fish" }, "b");
  service.send("served", { dish: "lost" }, "gone");
  // `send` is a public method of the service, so a client can call it by name. With no client id
  // as third argument, the event goes to all.
  await clients[0]!.invoke(kitchenId, "send", "served", { dish: "cake" });
  expect(heard).toEqual(["a: soup", "b: soup", "b: fish", "a: cake", "b: cake"]);

  const sent = vi.fn();
  service.clientEvents.on("bell", sent);
  clients[1]!.use(kitchenId).send("bell", "twice");
  // The client sent only the event and its data; the server's adapter added the id.
  expect(sent).toHaveBeenCalledExactlyOnceWith({ event: "bell", data: "twice", clientId: "b" });
});

test("a service calls its client, and each open call gets its own answer", async () => {
  const answers: ((text: string) => void)[] = [];
  connect(1).use(kitchenId, {
    taste: (...args: unknown[]) => new Promise((resolve) => answers.push((text) => resolve([text, ...args]))),
    refuse: () => Promise.reject(new RangeError("full")),
  });
  const first = service.invoke(1, "taste", "soup", undefined);
  const second = service.invoke(1, "taste", "fish");
  // Both answer functions exist already, because in memory a call runs through to the client's
  // method without waiting. Answering the second call first shows that replies are matched by id,
  // not by order.
  answers[1]!("good");
  answers[0]!("salty");
  expect(await second).toEqual(["good", "fish"]);
  // The client did receive undefined, but its answer returns as JSON, which turns undefined in an
  // array into null.
  expect(await first).toEqual(["salty", "soup", undefined].map((value) => value ?? null));

  await expect(service.invoke(1, "refuse")).rejects.toBeInstanceOf(RangeError);
  // Checked by name, since this kind isn't among those that are rebuilt and arrives as a plain
  // error.
  await expect(service.invoke(1, "toString")).rejects.toMatchObject({ name: "MethodNotFoundError" });
  const open = service.invoke(1, "taste", "cake");
  // Disposing the server disposes its services, and each of them answers its open calls with an
  // error, so that no caller waits forever.
  server.dispose();
  await expect(open).rejects.toThrow("was disposed");
});

test("a name is taken once, and a service serves one server", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  server.registerService(new KitchenService());
  expect(warn).toHaveBeenCalledExactlyOnceWith("[ConnectionServer] Service test/kitchen already registered.");
  // The refusal comes before a handler is bound, so the first server's handler on this shared
  // adapter stays in place.
  expect(() => new ConnectionServer(adapter).registerService(service)).toThrow(
    "already registered in another server",
  );
  expect(server.unregisterService(kitchenId)).toBe(true);
  expect(() => service.send("served", { dish: "soup" })).toThrow("not registered");
  // Unregistering has cleared the binding, so the same object can be registered again; the `send`
  // after it passes by not throwing.
  server.registerService(service);
  service.send("served", { dish: "soup" });
});

test("a client that waits for its server pings it 21 times, however many wait", async () => {
  vi.useFakeTimers();
  const ping = vi.fn(() => Promise.reject(new Error("nobody there")));
  const client = new ConnectionClient({ ping, dispose() {} } as unknown as ConnectionClientAdapter);
  // `allSettled` takes up both promises before the timers run, so neither rejection goes
  // unhandled.
  const waits = Promise.allSettled([client.ready(), client.ready()]);
  await vi.runAllTimersAsync();
  expect((await waits).map(({ status }) => status)).toEqual(["rejected", "rejected"]);
  // Two waiting callers share one series of pings; separate ones would make 42.
  expect(ping).toHaveBeenCalledTimes(21);
  vi.useRealTimers();
  client.dispose();
});
