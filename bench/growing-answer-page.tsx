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
const answer = sampleAnswer(100_000);

const kinds = {
  ours: (text: string) => <ChatMarkdown content={text} isGrowing={text.length < answer.length} />,
  baseline: (text: string) => <Streamdown>{text}</Streamdown>,
};

const shown$ = cell("");

function GrowingText({ draw }: { readonly draw: (text: string) => ReactNode }) {
  return draw(useValue(shown$));
}

export async function prepare(kind: keyof typeof kinds): Promise<void> {
  const theme = new ThemeService({ prefersColorScheme$: cell("light") });
  showTheme(theme);
  createRoot(document.getElementById("root")!).render(
    <ThemeProvider theme={theme} i18n={await createPageI18n("en")}>
      <GrowingText draw={kinds[kind]} />
    </ThemeProvider>,
  );
  await new Promise((resolve) => setTimeout(resolve, 500));
}

/** Lets the answer grow from frame to frame, and answers how long that took, in milliseconds. */
export async function grow(): Promise<number> {
  const start = performance.now();
  for (let step = 1; step <= steps; step++) {
    shown$.set(answer.slice(0, (answer.length / steps) * step));
    await new Promise(requestAnimationFrame);
  }
  return performance.now() - start;
}
