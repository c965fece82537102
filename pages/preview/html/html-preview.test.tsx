/*
 * Checks which hosts a previewed page may reach, before and after the user lets them in. `show`
 * puts a stub in place of the frame's window, starts the page and sends refusals as if the frame
 * had posted them; the function it returns fires the frame's load and reads the network list that
 * was posted last. What is let in is kept outside the component by the page's text and outlasts
 * `cleanup`, so tests that must not share it need different texts.
 */
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { ThemeService } from "#/pages/client/theme-service";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { createPageI18n } from "#/texts/page-texts";
import { HtmlPreview } from "./html-preview";

const i18n = await createPageI18n("en");
const theme = new ThemeService({ prefersColorScheme$: cell("light") });

/** Shows a page that wants to reach these addresses, and answers a question: which it may. */
async function show(html: string, wanted: readonly string[] = []) {
  // The same object is the `source` of the refusals below, so that they come from this frame.
  const frame = { postMessage: vi.fn<(content: { readonly network: readonly string[] }) => void>() };
  vi.spyOn(HTMLIFrameElement.prototype, "contentWindow", "get").mockReturnValue(frame as never);
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      constructor(private readonly look: (entries: readonly object[]) => void) {}
      /**
       * Reports the element as visible at once, so what waits to be seen is drawn without
       * scrolling.
       */
      observe = () => this.look([{ isIntersecting: true }]);
      disconnect() {}
    },
  );
  const { container } = render(
    <ThemeProvider theme={theme} i18n={i18n}>
      <HtmlPreview html={html} />
    </ThemeProvider>,
  );
  await act(() => new Promise(requestAnimationFrame)); // it is drawn when there is time
  const run = screen.queryByRole("button", { name: "Run this content" });
  if (run) fireEvent.click(run);
  act(() => {
    for (const url of wanted) {
      const data = { kind: "said", text: JSON.stringify({ kind: "refused", url }) };
      dispatchEvent(new MessageEvent("message", { source: frame as never, data }));
    }
  });
  return () => {
    fireEvent.load(container.querySelector("iframe")!);
    return frame.postMessage.mock.lastCall![0].network;
  };
}

test("a page reaches the hosts that the user has let in by their names, and another page none of them", async () => {
  onTestFinished(replaceDeployment({ endpoints: { PROD: { apiURL: "https://api.test" } } }));
  const hosts = Array.from({ length: 12 }, (_, index) => `host-${index}.test`);
  // The deployment's own address and the two wildcards must not be offered: the names on the
  // button have to be among `hosts`.
  const wanted = [
    "https://api.test/v1",
    "https://*",
    "https://*.test",
    ...hosts.map((host) => `https://${host}/script.js`),
  ];
  const reachable = await show("<p>one</p>", wanted);
  expect(reachable()).toEqual([]);
  const button = screen.getByRole("button", { name: /^Load content from/ });
  // How many hosts are named isn't fixed here, so the label itself tells which ones to expect.
  const named = button.textContent!.replace("Load content from ", "").split(", ");
  fireEvent.click(button);
  expect(reachable()).toEqual(named.map((host) => `https://${host}`));
  expect(hosts).toEqual(expect.arrayContaining(named));

  cleanup();
  expect((await show("<p>two</p>"))()).toEqual([]);
  cleanup();
  // No refusals are sent this time, so the hosts can only come from what was let in before.
  expect((await show("<p>one</p>"))()).toHaveLength(named.length);
});

test("fonts, whose styles lie at another host than they do, take one click", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  await show("<p>three</p>", ["https://fonts.googleapis.com/css2?family=Inter"]);
  // `getByRole` throws unless a button has exactly this name, so this line is the assertion.
  screen.getByRole("button", { name: "Load content from fonts.googleapis.com, fonts.gstatic.com" });
});
