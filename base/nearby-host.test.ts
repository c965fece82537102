/*
 * Runs `isNearby` on hosts as `URL` writes them. Filtering for the wrong ones lets a failure name
 * them.
 */
import { expect, test } from "vitest";
import { isNearby } from "./nearby-host";

test.each([
  ["localhost:8080", "router", "nas.local", "printer.home.arpa.", "app.localhost"],
  ["127.0.0.1", "127.1", "2130706433", "0x7f.1", "0", "0300.0250.1.1"],
  ["10.0.0.1", "172.16.0.1", "172.31.9.9", "192.168.1.1", "169.254.169.254", "100.64.0.1"],
  ["[::1]", "[::]", "[fe80::1]", "[fd00::1]", "[::ffff:192.168.1.1]", "[0:0:0:0:0:0:0:1]"],
])("%s and the like are near", (...hosts) => {
  expect(hosts.filter((host) => !isNearby(new URL(`http://${host}/`)))).toEqual([]);
});

test("others are far off", () => {
  // 172.32 and 100.128 lie just past the last near ones, 172.31 and 100.127.
  const hosts = [
    "a.test",
    "local.a.test",
    "172.32.0.1",
    "100.128.0.1",
    "11.0.0.1",
    "[2001:db8::1]",
    "[::ffff:8.8.8.8]",
  ];
  expect(hosts.filter((host) => isNearby(new URL(`http://${host}/`)))).toEqual([]);
});
