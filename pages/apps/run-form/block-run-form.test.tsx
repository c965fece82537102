/*
 * Drives the run form through its buttons and inputs, with a mock in place of a real run. The
 * tests cover when a run has to wait or is refused, when faults show, where the focus goes after a
 * refusal, and how few inputs are drawn of very long lists. Each test renders the form for a user,
 * who leaves after it, and begins with nothing entered.
 */
import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { BlockRunForm } from "./block-run-form";
import type { EnteredValues } from "./input-values";

afterEach(() => {
  leaveUser();
});

test("a run waits for the files that are on their way", async () => {
  const restore = replaceDeployment({ endpoints: { PROD: { apiURL: "https://api.test" } } });
  // Never settles, so that the upload stays under way until it is cancelled.
  vi.stubGlobal("fetch", () => new Promise(() => {}));
  // Nullable, so that once the upload is cancelled the form can run without a file.
  const photo = {
    handle: "photo",
    json_schema: { type: "string", "ui:widget": "file" },
    nullable: true,
  } as const;
  const run = vi.fn();
  const entered$ = cell<EnteredValues>(new Map());
  const blockInfo = { blockName: "print", inputHandleDefs: [photo] };
  const { container } = await renderForUser(
    <BlockRunForm blockInfo={blockInfo as never} entered$={entered$} run={run} />,
  );
  const button = () => screen.getByRole<HTMLButtonElement>("button", { name: "Run" });
  const files = [new File(["leaves"], "tea.png")];
  fireEvent.change(container.querySelector("input[type=file]")!, { target: { files } });
  await waitFor(() => expect(button().disabled).toBe(true));
  await act(async () => fireEvent.click(button()));
  expect(run).not.toHaveBeenCalled();

  fireEvent.click(screen.getByRole("button", { name: "Cancel" }));
  await waitFor(() => expect(button().disabled).toBe(false));
  await act(async () => fireEvent.click(button()));
  await waitFor(() => expect(run).toHaveBeenCalledOnce());
  restore();
});

async function openForm(run = vi.fn()): Promise<void> {
  const place = { handle: "place", json_schema: { type: "string" } } as const;
  // Neither input is nullable or has a value, so both are missing at first.
  const blockInfo = { blockName: "tea", inputHandleDefs: [place, { ...place, handle: "time" }] };
  const entered$ = cell<EnteredValues>(new Map());
  await renderForUser(<BlockRunForm blockInfo={blockInfo as never} entered$={entered$} run={run} />);
}

test("a run doesn't begin without what it needs", async () => {
  const run = vi.fn();
  await openForm(run);
  await press("Run");
  await screen.findByText("time is required");
  expect(run).not.toHaveBeenCalled();
});

test("whoever begins to write isn't told that something is missing", async () => {
  await openForm();
  const write = (name: string, value: string) =>
    fireEvent.change(screen.getByRole("textbox", { name }), { target: { value } });
  // Filling and emptying one input brings up its fault, while the other is still untouched. The
  // first letter written there must not bring up a fault of its own.
  write("time", "n");
  write("time", "");
  await screen.findByText("time is required"); // by now all inputs have been looked at
  write("place", "O");
  expect(screen.queryByText("place is required")).toBeNull();
});

test("a run leads to what it lacks, however far down", async () => {
  // Puts the required input behind a folded group and 250 optional inputs, well past the 100 that
  // the last test finds drawn at first. The input has to be drawn and its group unfolded before it
  // can take the focus.
  const optional = Array.from({ length: 250 }, (_, index) => ({ handle: `a${index}`, nullable: true }));
  const inputHandleDefs = [{ group: "Sizes", collapsed: true }, ...optional, { handle: "place" }];
  const blockInfo = { blockName: "tea", inputHandleDefs } as never;
  await renderForUser(
    <BlockRunForm blockInfo={blockInfo} entered$={cell<EnteredValues>(new Map())} run={vi.fn()} />,
  );
  await press("Run");
  await screen.findByText("place is required");
  expect(document.activeElement).toBe(screen.getByRole("textbox", { name: "place" }));
});

const text = { type: "string" };
/**
 * The comma after Entry keeps the type parameter from being read as a tag in a .tsx file.
 */
const thousand = <Entry,>(make: (index: number) => Entry) =>
  Array.from({ length: 1000 }, (_, index) => make(index));

// Each row reaches a thousand in its own way: 1000 plain inputs, 1000 groups of one input each,
// which flat() lays out as 2000 entries in a row, and a single input with the choices "0" to
// "999".
test.each([
  ["inputs", thousand((index) => ({ handle: `a${index}`, json_schema: text }))],
  ["groups", thousand((index) => [{ group: `${index}` }, { handle: `a${index}`, json_schema: text }]).flat()],
  [
    "choices",
    [{ handle: "a", json_schema: { type: "array", uniqueItems: true, items: { enum: thousand(String) } } }],
  ],
])("of a thousand %s those are drawn to which one comes near", async (_, inputHandleDefs) => {
  const blockInfo = { blockName: "tea", inputHandleDefs } as never;
  const { container } = await renderForUser(
    <BlockRunForm blockInfo={blockInfo} entered$={cell<EnteredValues>(new Map())} run={vi.fn()} />,
  );
  // The limit is the same 100 whether inputs, groups or choices are what there is too much of.
  expect(container.querySelectorAll("input")).toHaveLength(100);
});
