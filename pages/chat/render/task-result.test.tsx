/*
 * Renders one TaskResult over a thousand file addresses and checks that only the first 20 of them
 * reach the document.
 */
import { screen } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { HeavyPieces } from "./heavy-piece";
import { MessageContext } from "./message-context";
import { TaskResult } from "./task-result";

test("of thousands of files that a task has made, which may be films, the first are drawn", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  vi.stubGlobal("fetch", () => Promise.reject(new Error("offline")));
  // Pairs of a field name and an address. The addresses must differ, since TaskResult drops
  // repeated ones, and the ending ".pdf" gives each file the label "PDF" that is counted below.
  const files = Array.from({ length: 1000 }, (_, index) => [index, `https://a.test/${index}.pdf`]);
  const context = { toHostPaths$: cell((text: string) => text) };
  renderInEnglish(
    <MessageContext value={context as never}>
      <HeavyPieces>
        <TaskResult data={Object.fromEntries(files)} />
      </HeavyPieces>
    </MessageContext>,
  );
  expect(screen.getAllByText(/^PDF · /)).toHaveLength(20);
});
