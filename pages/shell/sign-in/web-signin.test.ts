/*
 * Loads the web sign-in module twice, as two pages would, to compare their tab names and to see
 * the finished tab close.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => {
  vi.resetModules();
});

test("no frame can have the name of the tab for signing in, which goes when that is done", async () => {
  const names: string[] = [];
  const close = vi.fn();
  vi.stubGlobal("location", { href: "https://web.test/chat" });
  vi.stubGlobal("open", (_address: URL, name: string) => {
    names.push(name);
    return { closed: true };
  });
  for (let page = 0; page < 2; page++) {
    vi.resetModules();
    const { replaceDeployment } = await import("#/pages/client/deployment");
    replaceDeployment({ webAppURL: "https://web.test" });
    const { signInBeside, closeSignInTab } = await import("./web-signin");
    await signInBeside();
    // Both rounds use the first page's name, so in the second the tab closes by its prefix alone,
    // although the module has meanwhile generated another name.
    vi.stubGlobal("window", { name: names[0] });
    vi.stubGlobal("opener", {});
    vi.stubGlobal("close", close);
    closeSignInTab();
  }
  expect([new Set(names).size, close.mock.calls.length]).toEqual([2, 2]);
});
