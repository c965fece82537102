/*
 * Draws 500 labelled text fields in a browser page and types into one of them, with a store behind
 * each field or with only the component's own state. Opening renders synchronously and answers the
 * time for that; typing then needs the fields it has left on the page. Theme and texts are ready
 * before the clock starts, so both kinds pay only for their rows and the providers around them.
 */
import { type ReactNode, useState } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { noop } from "#/base/noop";
import { ThemeService } from "#/pages/client/theme-service";
import { pretendHandle } from "#/pages/designer/handles/showcase/pretend-handle";
import { ValueWidget } from "#/pages/designer/handles/values/value-widget";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { DesignerRoot } from "#/pages/designer/kit/designer-root";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { createPageI18n } from "#/texts/page-texts";

// Many handles with texts, as the designer edits them, and the same fields over nothing but a state of their own.

const names = Array.from({ length: 500 }, (_, index) => `handle${index}`);

const kinds = {
  // Called after the clock has started, so the making of 500 stores counts as part of the opening.
  ours: () =>
    names.map((name) => {
      // Every row gets a handle of its own, so a key changes the store of one row and not a shared
      // one.
      const { widget } = pretendHandle({ schema: { type: "string" }, value: name });
      return <HandleRow key={name} name={name} value={<ValueWidget label={name} store={widget} />} />;
    }),
  baseline: () =>
    names.map((name) => <HandleRow key={name} name={name} value={<PlainField name={name} />} />),
} satisfies Record<string, () => ReactNode>;

function PlainField({ name }: { readonly name: string }) {
  const [value, setValue] = useState(name);
  return <DesignerInput aria-label={name} value={value} onChange={setValue} onClear={noop} />;
}

/** Answers how long it takes until the rows are there, in milliseconds. */
export async function open(kind: keyof typeof kinds): Promise<number> {
  const theme = new ThemeService({ prefersColorScheme$: cell("light") });
  const i18n = await createPageI18n("en");
  const root = createRoot(document.getElementById("root")!);
  const start = performance.now();
  // A plain render call only schedules the work, and the clock would be read before any row
  // exists. With flushSync the rows are in the document when it returns; painting them isn't part
  // of the time.
  flushSync(() =>
    root.render(
      <ThemeProvider theme={theme} i18n={i18n}>
        <DesignerRoot>{kinds[kind]()}</DesignerRoot>
      </ThemeProvider>,
    ),
  );
  return performance.now() - start;
}

/** Types into one of them, and answers how long a key takes. */
export function type(): number {
  // Finds nothing before open has run, and the focus below would then throw.
  const field = document.querySelector<HTMLInputElement>("input[aria-label=handle250]")!;
  field.focus();
  const start = performance.now();
  for (let key = 0; key < 100; key++) document.execCommand("insertText", false, "x");
  return (performance.now() - start) / 100;
}
