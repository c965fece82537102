/*
 * Draws a text that grows in a browser page and times it until it is whole. A benchmark first
 * calls prepare, which mounts one kind of answer with its renderer, and then grow, which puts ever
 * longer beginnings of that answer into a shared cell. The mounted component listens to this cell
 * and draws what it holds. The cell isn't emptied again, so each kind needs a freshly loaded page.
 */
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { Streamdown } from "streamdown";
import "virtual:uno.css";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { useValue } from "#/pages/kit/use-value";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";
import { createPageI18n } from "#/texts/page-texts";
import { sampleAnswer } from "./sample-answer";

// A long answer that grows, as the program draws it, and by a bare renderer for markdown that grows.

const steps = 400;
const length = 100_000;
const words = "the client keeps a **resumable** session with `server` and folds every delta into one message";

const ours = (text: string, isGrowing: boolean) => <ChatMarkdown content={text} isGrowing={isGrowing} />;
/** One block from the beginning to the end. */
const block = (head: string, line: string) => ({
  draw: ours,
  answer: head + line.repeat(length / line.length),
});

/**
 * The single blocks use our renderer too, so they can be set against our mixed answer. A line is
 * repeated a whole number of times: the code line has 38 characters and fits 2,631 times, which
 * with its head makes 99,984.
 */
const kinds = {
  ours: { draw: ours, answer: sampleAnswer(length) },
  baseline: { draw: (text: string) => <Streamdown>{text}</Streamdown>, answer: sampleAnswer(length) },
  code: block("```ts\n", 'const value = compute(999, "client");\n'),
  list: block("", `- ${words}.\n`),
  paragraph: block("", `${words}. `),
  table: block("| name | size | note |\n|---|---|---|\n", "| client | 999 | keeps a session |\n"),
};
export type Kind = keyof typeof kinds;

const shown$ = cell("");

interface GrowingTextProps {
  readonly draw: (text: string, isGrowing: boolean) => ReactNode;
  readonly answer: string;
}

function GrowingText({ draw, answer }: GrowingTextProps) {
  const text = useValue(shown$);
  // The last piece makes both lengths equal, so the final drawing is that of a finished answer.
  return draw(text, text.length < answer.length);
}

export async function prepare(kind: Kind): Promise<void> {
  const theme = new ThemeService({ prefersColorScheme$: cell("light") });
  showTheme(theme);
  createRoot(document.getElementById("root")!).render(
    <ThemeProvider theme={theme} i18n={await createPageI18n("en")}>
      <GrowingText {...kinds[kind]} />
    </ThemeProvider>,
  );
  // Gives the work of mounting time to settle before the growth is measured.
  await new Promise((resolve) => setTimeout(resolve, 500));
}

/** Lets the answer grow from frame to frame, and answers how long that took, in milliseconds. */
export async function grow(kind: Kind): Promise<number> {
  const { answer } = kinds[kind];
  const start = performance.now();
  for (let step = 1; step <= steps; step++) {
    // Slicing drops fractions: 99,984 characters make 249.96 a step, so the first piece ends at
    // 249. Step 400 reaches the full length.
    shown$.set(answer.slice(0, (answer.length / steps) * step));
    // At most one piece goes into a frame, so even a renderer that costs nothing needs 400 frames,
    // about 6.7 seconds at 60 a second. The time the thread is busy tells more about small
    // differences.
    await new Promise(requestAnimationFrame);
  }
  return performance.now() - start;
}
