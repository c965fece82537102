import clsx from "clsx";
import { offeredText } from "#/base/foreign-text/offered-text";
import { shownLine } from "#/base/foreign-text/shown-line";
import { isWebAddress } from "#/base/web-address";
import type { AgentExample } from "#/pages/client/records/agent";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import type { PageTextKey } from "#/texts/page-texts";
import { shownExamples } from "../../../data/agents/agent-examples";
import { attachmentIdentity } from "../../../data/attachment-ref";
import type { SenderPrefill } from "../../../data/conversations/conversation";
import { Cover } from "../../cards/cover";
import styles from "./agent-examples.module.css";

interface AgentExamplesProps {
  readonly examples: readonly AgentExample[];
  /** How many stand in a list at most. */
  readonly limit?: number;
  readonly centred?: boolean;
  /** Gets what the example puts into the sender. */
  readonly onChoose: (prefill: SenderPrefill) => void;
}

/** Ready-made uses of an agent, to begin with: as pictures, or as a list. */
export function AgentExamples({ examples, limit, centred = false, onChoose }: AgentExamplesProps) {
  const t = useTranslate();
  // An author may write a text or the key of one of ours.
  const textOf = (text: string) => t(text as PageTextKey);
  const shown = shownExamples(examples);
  const isGrid = shown[0]?.type === "grid";
  if (shown.length === 0) return null;
  return (
    <ul className={clsx(isGrid ? styles.grid : styles.list, centred && styles.centred)}>
      <InSteps
        lines={3}
        items={shown.slice(0, isGrid ? undefined : limit)}
        draw={(example) => {
          const title = textOf(example.title);
          return (
            <li key={example.key}>
              <button
                type="button"
                className={styles.example}
                onClick={() =>
                  onChoose({
                    text: offeredText(title) || undefined,
                    attachments: attachmentsOf(example, textOf),
                  })
                }
              >
                {example.type === "grid" && (
                  <span className={styles.cover}>
                    <Cover url={example.coverUrl}>
                      <i className="i-hugeicons:image-02" aria-hidden />
                    </Cover>
                    {example.isVideo && (
                      <span className={styles.play}>
                        <i className="i-hugeicons:play" aria-hidden />
                      </span>
                    )}
                  </span>
                )}
                <span className={styles.title}>{shownLine(title) || t("chatAgent.examples.untitled")}</span>
                {example.type === "list" && example.description && (
                  <span className={styles.description}>{shownLine(textOf(example.description))}</span>
                )}
              </button>
            </li>
          );
        }}
      />
    </ul>
  );
}

/** Those on the web: some have no address yet, and a path would name a file of whoever chooses the example. */
function attachmentsOf(
  { attachments }: AgentExample,
  textOf: (text: string) => string,
): AgentExample["attachments"] {
  return attachments
    ?.filter((each) => isWebAddress(attachmentIdentity(each)))
    .map(({ name, ...place }) => (name ? { ...place, name: textOf(name) } : place));
}
