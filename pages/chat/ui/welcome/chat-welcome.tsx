import clsx from "clsx";
import { type ReactNode, useId } from "react";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { shownLine } from "#/base/foreign-text/shown-line";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import type { SenderPrefill } from "../../data/conversations/conversation";
import { promptExampleToSuggestion } from "../../data/prompt-gallery";
import { Cover } from "../cards/cover";
import { type PromptExample, promptExampleLimit, promptExamples } from "./prompt-examples";
import styles from "./chat-welcome.module.css";

interface ChatWelcomeProps {
  /** The sender. */
  readonly children: ReactNode;
  /** The user wants to begin with an example. */
  readonly onChoose: (prefill: SenderPrefill) => void;
}

/** What a new conversation shows: where to write, and a few good ways to begin. */
export function ChatWelcome({ children, onChoose }: ChatWelcomeProps) {
  const t = useTranslate();
  const examples = usePromptExamples();
  return (
    <div className={styles.welcome}>
      <h1 className={styles.title}>{t("chat.welcome.title")}</h1>
      {children}
      {examples?.length !== 0 && (
        <section className={styles.starters} aria-busy={!examples}>
          <header className={styles.header}>
            <h2>{t("chat.welcome.prompt-starters")}</h2>
            <span>{t("chat.welcome.prompt-starters-hint")}</span>
          </header>
          <div className={clsx(styles.grid, examples?.length === 4 && styles.four)}>
            {examples
              ? examples.map((example) => (
                  <Starter key={example.exampleId} example={example} onChoose={onChoose} />
                ))
              : Array.from({ length: promptExampleLimit }, (_, index) => (
                  <div key={index} className={clsx(styles.card, styles.loading)} />
                ))}
          </div>
        </section>
      )}
    </div>
  );
}

interface StarterProps extends Pick<ChatWelcomeProps, "onChoose"> {
  readonly example: PromptExample;
}

function Starter({ example, onChoose }: StarterProps) {
  const t = useTranslate();
  const { exampleId, title, description, prompt, coverUrl } = example;
  const excerptId = useId();
  return (
    <div className={styles.card}>
      <Cover url={coverUrl} alt={title} className={styles.cover}>
        <span className={styles.cover} aria-hidden>
          {Array.from(title)[0]}
        </span>
      </Cover>
      <div className={styles.about}>
        <button
          type="button"
          aria-label={`${t("chat.welcome.use-prompt")}: ${title}`}
          aria-describedby={excerptId}
          onClick={() => onChoose(promptExampleToSuggestion({ id: exampleId, ...example }))}
        >
          {shownLine(title)}
        </button>
        <span id={excerptId}>{shownLine(description || prompt)}</span>
      </div>
    </div>
  );
}

/** Nothing while they load, and none when there are none to be had. */
function usePromptExamples(): readonly PromptExample[] | undefined {
  const { value, error } = useLoaded(promptExamples, useLanguage());
  return value ?? (error === undefined ? undefined : emptyFrozenArray);
}
