/*
 * Opens a node with 500 handles in a browser page and types into one of them, either with the
 * designer's rows over a section of handles or with the same controls over plain component state.
 * Loading the page sets up theme and texts once. Opening has to come before typing, which looks
 * for a field that the opening has drawn. Each opening makes a new root on the same element, so
 * the page is to be reloaded in between.
 */
import { type ReactNode, useState } from "react";
import { createRoot } from "react-dom/client";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { ThemeService } from "#/pages/client/theme-service";
import { kindOptions } from "#/pages/designer/handles/kind-options";
import { HandleListRow } from "#/pages/designer/handles/rows/handle-list-row";
import { pretendSection } from "#/pages/designer/handles/showcase/pretend-section";
import { DesignerCheckbox } from "#/pages/designer/kit/designer-checkbox";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerRoot } from "#/pages/designer/kit/designer-root";
import { DesignerSelect } from "#/pages/designer/kit/designer-select";
import { HandleDot } from "#/pages/designer/kit/handle-dot";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { createPageI18n } from "#/texts/page-texts";

// A node with many handles, and the same controls without anything behind them.

const names = Array.from({ length: 500 }, (_, index) => `input${index}`);

function drawOurs(): ReactNode {
  const entries = names.map((handle) => ({ handle, json_schema: { type: "string" }, value: "text" }));
  const list = pretendSection({ role: "author", entries });
  // Reads the rows once, without subscribing. Entries that aren't objects draw nothing.
  return list.$.handles
    .peek()
    .map((row) => typeof row === "object" && <HandleListRow key={row.name} list={list} row={row} />);
}

/**
 * Only the value has a state here; the name and the other controls are drawn but keep no change.
 */
function BareRow({ name }: { readonly name: string }) {
  const words = useDesignerTexts();
  const [text, setText] = useState("text");
  return (
    <HandleRow
      prefix={<HandleDot id={name} type="input" />}
      name={<DesignerInput quiet aria-label="Handle" value={name} />}
      value={
        <>
          <DesignerSelect value="string" options={kindOptions(words, kindRules.input)} onChange={noop} />
          <DesignerInput aria-label={name} value={text} onChange={setText} onClear={noop} />
        </>
      }
      suffix={<DesignerCheckbox compact checked={false} label="Nullable" onChange={noop} />}
    />
  );
}

/**
 * These are functions so that building the section and its rows happens inside the timed part,
 * when open calls them.
 */
const kinds = {
  ours: drawOurs,
  baseline: (): ReactNode => names.map((name) => <BareRow key={name} name={name} />),
};
export type Kind = keyof typeof kinds;

/**
 * Loading starts with the page, and open waits for it before it starts the clock, so the texts
 * don't count.
 */
const i18n = createPageI18n("en");
const theme = new ThemeService({ prefersColorScheme$: cell("light") });
showTheme(theme);

/** Opens the node, and answers how long that took until it was painted, in milliseconds. */
export async function open(kind: Kind): Promise<number> {
  const texts = await i18n;
  const start = performance.now();
  createRoot(document.getElementById("root")!).render(
    <ThemeProvider theme={theme} i18n={texts}>
      <DesignerRoot style={{ height: "100%", overflow: "auto" }}>{kinds[kind]()}</DesignerRoot>
    </ThemeProvider>,
  );
  // Looks for the field labelled input499, the last of the names. Both kinds must give a field its
  // handle's name as label, or the wait below would not end.
  const isThere = () => document.querySelector(`[aria-label="${names.at(-1)}"]`) !== null;
  // React renders a new root later than this call, so the page is checked once a frame, and the
  // answer is exact to about one frame.
  do await new Promise(requestAnimationFrame);
  while (!isThere());
  // Frame callbacks run before the browser paints. The timeout lets that frame be painted before
  // the clock is read.
  await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}

/** Types into one of the rows, and answers how long the page was busy with each key, in milliseconds. */
export function type(): number {
  const field = document.querySelector<HTMLInputElement>(`[aria-label="${names[250]}"]`)!;
  field.focus();
  const start = performance.now();
  const keys = 50;
  // This command inserts the text and fires the input event before it returns, so the handlers run
  // between the two readings of the clock.
  for (let key = 0; key < keys; key++) document.execCommand("insertText", false, "a");
  // The mean of all keys: 150 ms for 50 of them make 3 ms a key.
  return (performance.now() - start) / keys;
}
