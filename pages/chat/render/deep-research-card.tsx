/*
 * Draws a deep-research bubble as one FoldCard: the steps of its group, then the delivery or the
 * research id, then the error of the tool call. Nothing is kept between renders here; what is
 * shown comes from the bubble. The steps, and the websites within each step, both go through
 * InSteps. Longer texts pass through TextLines, short ones such as ids and website titles through
 * shownLine.
 */
import { drawingWeight } from "#/base/foreign-text/field-weight";
import { shownAddress } from "#/base/foreign-text/shown-address";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { ChatPartOf } from "#/pages/client/records/part";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { TextLines } from "#/pages/preview/plain-text";
import { WebLink } from "#/pages/preview/web-link";
import type { DeepResearchDelivery } from "../data/conversations/messages/part-groups";
import type { DeepResearchBubble } from "./bubble";
import { FoldCard } from "./fold-card";
import styles from "./deep-research-card.module.css";

/** A search through many sources: its steps as they are taken, and the report that it has left. */
export function DeepResearchCard({ bubble }: { readonly bubble: DeepResearchBubble }) {
  const t = useTranslate();
  const { title, status, group } = bubble;
  // A delivery takes the place of the research id. Without one, the id shows only once
  // completePart has the reason "normal". The error of the tool call depends on neither and may
  // stand below a delivery.
  const { parts, delivery, completePart, toolCallPart, researchId } = group;
  // FoldCard gets several children here, so an array, which is truthy even when each of them is
  // empty: the card counts as having content from the start.
  return (
    <FoldCard title={title || t("chat.deep-research.title")} icon="i-codicon:archive" status={status}>
      {parts.length === 0 && "..."}
      <InSteps holdsLists items={parts} lines={3} draw={(part) => <Step key={part.id} part={part} />} />
      {delivery && <Delivery {...delivery} />}
      {!delivery && completePart?.reason === "normal" && (
        <p className={styles.hint}>
          {t("chat.deep-research.delivery.research-id")} {shownLine(researchId)}
        </p>
      )}
      {toolCallPart?.errorText && (
        <p className={styles.error}>
          <TextLines text={toolCallPart.errorText} />
        </p>
      )}
    </FoldCard>
  );
}

/**
 * Steps that were aborted and steps that failed share an icon; the data-status of their section
 * still tells them apart.
 */
const stepIcons = {
  running: "i-hugeicons:loading-03 is-spinning",
  complete: "i-hugeicons:tick-02",
  aborted: "i-hugeicons:alert-circle",
  error: "i-hugeicons:alert-circle",
} as const;

/**
 * The dots stand in only while there is neither text nor a website. A kind that has no translation
 * is shown under its raw name.
 */
function Step({ part }: { readonly part: ChatPartOf<"deep-research-part"> }) {
  const t = useTranslate();
  // The default lets the length checks below work when a step has no list of websites.
  const { partKind, status, text, websites = [], errorText } = part;
  // Websites are keyed by their index, so the same url twice in a step doesn't clash.
  return (
    <section className={styles.step} data-status={status}>
      <h4>
        <i className={stepIcons[status]} aria-hidden />
        {t.find("chat.deep-research.part-kind", partKind) ?? partKind}
      </h4>
      {text ? (
        <p className={styles.text}>
          <TextLines text={text} />
        </p>
      ) : (
        websites.length === 0 && "..."
      )}
      {websites.length > 0 && (
        <ol>
          <InSteps
            items={websites}
            lines={2}
            weightOf={({ title = "", description = "" }) => drawingWeight(title + description)}
            draw={({ url, title, description }, index) => (
              <li key={index}>
                <WebLink url={url}>{title ? shownLine(title) : shownAddress(url)}</WebLink>
                {description && (
                  <div className={styles.hint}>
                    <TextLines text={description} />
                  </div>
                )}
              </li>
            )}
          />
        </ol>
      )}
      {errorText && (
        <p className={styles.error}>
          <TextLines text={errorText} />
        </p>
      )}
    </section>
  );
}

/**
 * Gets the fields of the delivery spread as props. The report's address and resource id are drawn
 * in any case, the access note and the summary only when they hold text.
 */
function Delivery({ report, summary, access }: DeepResearchDelivery) {
  const t = useTranslate();
  return (
    <section className={styles.step}>
      <h4>{t("chat.deep-research.delivery.title")}</h4>
      <p>
        {t("chat.deep-research.delivery.report-url")}{" "}
        <WebLink url={report.url}>{shownAddress(report.url)}</WebLink>
      </p>
      <p className={styles.hint}>
        {t("chat.deep-research.delivery.resource-id")} {shownLine(report.resourceId)}
      </p>
      {access?.note && (
        <p className={styles.hint}>
          <TextLines text={access.note} />
        </p>
      )}
      {summary && (
        <p className={styles.text}>
          <TextLines text={summary} />
        </p>
      )}
    </section>
  );
}
