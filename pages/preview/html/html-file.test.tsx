/*
 * Checks that an HTML file is fetched only once it comes into view. A stub observer hands its
 * callback to the test, which first sees no request and then brings one about by hand.
 */
import { act, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { HtmlFile } from "./html-file";

test("a page that was sent as a file is read when one comes to it", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  // Never settles, so the component stays in its loading state and the test needs no response.
  const fetch = vi.fn(() => new Promise(() => {}));
  vi.stubGlobal("fetch", fetch);
  let come = () => {};
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      constructor(look: (entries: readonly object[]) => void) {
        come = () => look([{ isIntersecting: true }]);
      }
      observe() {}
      disconnect() {}
    },
  );
  const { unmount } = renderInEnglish(
    <HtmlFile address="https://a.test/tea.html" name="tea.html" otherwise="tea.html" />,
  );
  await act(() => new Promise(requestAnimationFrame));
  expect(fetch).not.toHaveBeenCalled();
  act(come);
  await waitFor(() => expect(fetch).toHaveBeenCalled());
  unmount();
});
