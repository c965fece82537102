import clsx from "clsx";
import type { AgentExample } from "#/contracts/chat-data/agent";
import { useTranslate } from "#/pages/kit/use-translate";
import { usePictureLoading } from "#/pages/preview/pictures/picture-loading";
import type { PageTextKey } from "#/texts/page-texts";
import { shownExamples } from "../../../data/agents/agent-examples";
import type { SenderPrefill } from "../../../data/conversations/conversation";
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
      {shown.slice(0, isGrid ? undefined : limit).map((example) => {
        const title = textOf(example.title);
        return (
          <li key={example.key}>
            <button
              type="button"
              className={styles.example}
              onClick={() => onChoose({ text: title || undefined, attachments: attachmentsOf(example) })}
            >
              {example.type === "grid" && <Cover url={example.coverUrl} isVideo={example.isVideo} />}
              <span className={styles.title}>{title || t("chatAgent.examples.untitled")}</span>
              {example.type === "list" && example.description && (
                <span className={styles.description}>{textOf(example.description)}</span>
              )}
            </button>
          </li>
        );
      })}
    </ul>
  );
}

/** Without those that have no address yet. */
function attachmentsOf({ attachments }: AgentExample): AgentExample["attachments"] {
  return attachments?.filter(({ url, path }) => url || path);
}

function Cover({ url, isVideo = false }: { readonly url: string; readonly isVideo?: boolean | undefined }) {
  const { status, onLoad, onError } = usePictureLoading(url);
  return (
    <span className={styles.cover}>
      {url && status !== "error" ? (
        <img src={url} alt="" loading="lazy" onLoad={onLoad} onError={onError} />
      ) : (
        <i className="i-hugeicons:image-02" aria-hidden />
      )}
      {isVideo && (
        <span className={styles.play}>
          <i className="i-hugeicons:play" aria-hidden />
        </span>
      )}
    </span>
  );
}
