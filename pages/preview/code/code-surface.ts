import { defaultKeymap, history, historyKeymap, indentWithTab } from "@codemirror/commands";
import { javascript } from "@codemirror/lang-javascript";
import { json } from "@codemirror/lang-json";
import { markdown } from "@codemirror/lang-markdown";
import { python } from "@codemirror/lang-python";
import { yaml } from "@codemirror/lang-yaml";
import {
  bracketMatching,
  HighlightStyle,
  indentOnInput,
  indentUnit,
  syntaxHighlighting,
} from "@codemirror/language";
import { Compartment, EditorState, type Extension, Text, Transaction } from "@codemirror/state";
import {
  drawSelection,
  EditorView,
  highlightSpecialChars,
  keymap,
  lineNumbers,
  placeholder,
} from "@codemirror/view";
import { tags } from "@lezer/highlight";
import { endlessWord } from "#/base/foreign-text/endless-word";
import { turningSigns } from "#/base/foreign-text/written-order";
import type { Disposable } from "#/base/lifetime";
import type { CodeLanguage } from "./code-language";
import { textChange } from "./text-change";

const languages: Readonly<Record<CodeLanguage, () => Extension>> = {
  javascript: () => javascript({ jsx: true }),
  typescript: () => javascript({ jsx: true, typescript: true }),
  python: () => [python(), indentUnit.of("    ")],
  json,
  yaml,
  markdown,
};

const longestLine = 10_000;

const breaksAnywhere = EditorView.contentAttributes.of({ style: "line-break: anywhere" });

/** The same colours as code that is only shown. */
const colours = HighlightStyle.define([
  { tag: [tags.comment, tags.meta, tags.quote], color: "var(--code-comment)" },
  { tag: [tags.keyword, tags.bool, tags.null, tags.heading, tags.list], color: "var(--code-keyword)" },
  {
    tag: [tags.propertyName, tags.function(tags.variableName), tags.definition(tags.variableName)],
    color: "var(--code-name)",
  },
  { tag: [tags.string, tags.regexp, tags.link, tags.monospace], color: "var(--code-text)" },
  { tag: [tags.number, tags.typeName, tags.className, tags.self], color: "var(--code-value)" },
  { tag: tags.emphasis, fontStyle: "italic" },
  { tag: tags.strong, fontWeight: "600" },
]);

const look = EditorView.theme({
  "&": { color: "inherit", font: "inherit" },
  "&.cm-focused": { outline: "none" },
  ".cm-scroller": { font: "inherit", overflow: "auto" },
  ".cm-gutters": { border: "0", background: "none", color: "var(--text-4)" },
  ".cm-content": { caretColor: "var(--text-1)" },
  ".cm-cursor": { borderLeftColor: "var(--text-1)" },
  ".cm-placeholder": { color: "var(--text-3)" },
  "&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground, .cm-selectionBackground": {
    background: "var(--brand-fill)",
  },
  "&.cm-focused .cm-matchingBracket": { background: "var(--fill-hover)", outline: "1px solid var(--fill-6)" },
});

export interface CodeSurfaceOptions {
  readonly text: string;
  readonly language: CodeLanguage | undefined;
  readonly label: string;
  readonly placeholder: string | undefined;
  readonly readOnly: boolean;
  /** Prose always wraps. */
  readonly wraps: boolean;
  /** Tab leads to what follows, as in any field. */
  readonly isField: boolean;
  /** Gets the whole text after each edit that people make. */
  readonly onChange: (text: string) => void;
}

/** A text with its colours, in which people write. */
export class CodeSurface implements Disposable {
  readonly #view: EditorView;
  readonly #syntax: Extension;
  readonly #place = new Compartment();
  #label: string;
  #isTakingOver = false;

  constructor(parent: HTMLElement, options: CodeSurfaceOptions) {
    const { text, language, readOnly, wraps, isField, onChange } = options;
    this.#label = options.label;
    this.#syntax = language ? languages[language]() : [];
    const extensions: readonly Extension[] = [
      look,
      syntaxHighlighting(colours),
      this.#place.of(this.#lookOf(text)),
      wraps || !language || language === "markdown" ? EditorView.lineWrapping : [],
      language && language !== "markdown" ? lineNumbers() : [],
      history(),
      drawSelection(),
      highlightSpecialChars({ specialChars: turningSigns }),
      bracketMatching(),
      indentOnInput(),
      // Tab indents once people are at work in the text. Then Escape, Tab leaves it.
      keymap.of([...defaultKeymap, ...historyKeymap, ...(isField ? [] : [indentWithTab])]),
      EditorView.domEventHandlers({
        pointerdown: (_event, view) => view.setTabFocusMode(false),
        blur(_event, view) {
          const isWindowLeft = document.activeElement === view.contentDOM;
          if (!isWindowLeft) view.setTabFocusMode(true);
        },
      }),
      placeholder(options.placeholder ?? ""),
      // A text from Windows keeps its line ends.
      text.includes("\r\n") ? EditorState.lineSeparator.of("\r\n") : [],
      EditorState.readOnly.of(readOnly),
      EditorView.contentAttributes.of(() => ({
        "aria-label": this.#label,
        "aria-readonly": String(readOnly),
      })),
      EditorView.updateListener.of(({ docChanged, state, view }) => {
        if (!docChanged || this.#isTakingOver) return;
        view.setTabFocusMode(false);
        onChange(state.sliceDoc());
      }),
    ];
    this.#view = new EditorView({ parent, doc: text, extensions });
    this.#view.setTabFocusMode(true); // whoever comes by with Tab, and doesn't look, writes nothing
  }

  /** Shows a text that others have changed. Who writes keeps their place before the first difference. */
  takeOver(whole: string): void {
    const { state } = this.#view;
    // The editor counts each line end as one character, whatever it is.
    const change = textChange(state.doc.toString(), state.toText(whole).toString());
    if (!change) return;
    this.#isTakingOver = true;
    this.#view.dispatch({
      effects: this.#place.reconfigure(this.#lookOf(whole)),
      changes: { ...change, insert: Text.of(change.insert.split("\n")) },
      annotations: Transaction.addToHistory.of(false), // people take back what they have written themselves
    });
    this.#isTakingOver = false;
  }

  /** The text is called otherwise from now on. */
  rename(label: string): void {
    this.#label = label;
    this.#view.dispatch({});
  }

  focus(): void {
    this.#view.focus();
  }

  dispose(): void {
    this.#view.destroy();
  }

  #lookOf(text: string): Extension {
    return [this.#syntaxFor(text), endlessWord.test(text) ? breaksAnywhere : []];
  }

  /** A line is read in one go, so that one without an end would hold the page up. */
  #syntaxFor(text: string): Extension {
    for (let start = 0, end = 0; end >= 0; start = end + 1) {
      end = text.indexOf("\n", start);
      if ((end < 0 ? text.length : end) - start > longestLine) return [];
    }
    return this.#syntax;
  }
}
