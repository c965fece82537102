/*
 * Checks how addresses are sorted into foreign hosts, services that act for the user, and places
 * in the user's network. Each test swaps in a deployment of its own and puts the former one back
 * at the end, because the functions read it at each call.
 */
import { expect, test, vi } from "vitest";
import { replaceDeployment } from "./deployment";
import { actsForUser, foreignPlace, nearbyPlace } from "./own-address";

test.each([
  ["https://a.test/cat.png", "a.test"],
  ["//a.test/cat.png", "a.test"],
  ["/\\a.test/cat.png", "a.test"],
  ["https://api.test/cat.png", "api.test", "acts"],
  ["https://bridge.test/cat.png?x_zavik_target=api.test", "bridge.test", "acts"],
  ["https://files.test/cat.png", undefined],
  ["//cdn.pictures.test/cat.png", undefined],
  ["/tmp/cat.png", undefined],
  ["data:image/png;base64,", undefined],
])("%s leads a page to the foreign host %s", (address, host, acts?: string) => {
  // Addresses without a host resolve against this page: "/tmp/cat.png" lands on chat.test itself
  // and so isn't foreign, while "/\a.test" parses like "//a.test".
  vi.stubGlobal("location", new URL("https://chat.test/chat/1"));
  const restore = replaceDeployment({
    endpoints: {
      PROD: {
        apiURL: "https://api.test",
        bridgeHostname: "bridge.test",
        cloudStoragePublicDomain: "https://files.test",
      },
    },
    mediaHosts: { images: ["pictures.test"], videos: [] },
  });
  expect(foreignPlace(address)?.host).toBe(host);
  // A row without a third entry expects that the address doesn't act for the user.
  expect(actsForUser(address)).toBe(acts !== undefined);
  restore();
});

test("what follows an address, which no server gets to see, hides neither our services nor the user's network", () => {
  const restore = replaceDeployment({ endpoints: { PROD: { apiURL: "https://api.test" } } });
  const rest = `#${"a".repeat(60_000)}`;
  expect(actsForUser(`https://api.test/remove${rest}`)).toBe(true);
  expect(nearbyPlace(`https://192.168.1.1/restart${rest}`)?.host).toBe("192.168.1.1");
  expect(nearbyPlace("https://any~name.localhost/restart")?.host).toBe("any~name.localhost");
  restore();
});
