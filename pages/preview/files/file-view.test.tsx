/*
 * Renders a hundred files of unknown size against a fetch that stays open until the test fails it,
 * and checks how many requests are open at once.
 */
import { waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { FileView } from "./file-view";

test("of hundreds of files few are asked for their size at a time", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  let waiting: (() => void)[] = [];
  let most = 0;
  let asked = 0;
  const fetch = () =>
    new Promise((_, reject) => {
      asked++;
      waiting.push(() => reject(new Error("offline")));
      most = Math.max(most, waiting.length);
    });
  vi.stubGlobal("fetch", fetch);
  const names = Array.from({ length: 100 }, (_, index) => `${index}.pdf`);
  const { unmount } = renderInEnglish(
    names.map((name) => (
      <FileView key={name} address={`https://a.test/${name}`} name={name} size={undefined} asksForSize />
    )),
  );
  await waitFor(
    () => {
      // Failing a round makes room in the queue for the next, so waitFor repeats this until all
      // hundred were asked. The list is emptied first, so that most counts open requests and not
      // answered ones.
      const answered = waiting;
      waiting = [];
      for (const fail of answered) fail();
      expect(asked).toBe(names.length);
    },
    { timeout: 20_000 },
  );
  expect(most).toBeLessThan(50);
  unmount();
});
