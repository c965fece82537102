/*
 * Draws whatever a task returned, without relying on its shape. Texts in its top-level fields that
 * start like a web address are drawn as files, in steps and each inside a HeavyPiece. Data that
 * has fields also follows as a tree in a fold, which starts open only when none of those texts is
 * a real web address.
 */
import { posixPath } from "#/base/posix-path";
import { fieldsOf } from "#/base/read-fields";
import { isWebAddress } from "#/base/web-address";
import { detectMediaKind } from "#/pages/client/media-kind";
import { CopyButton } from "#/pages/kit/copy-button";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { AttachmentView } from "#/pages/preview/files/attachment-view";
import { HeavyPiece } from "./heavy-piece";
import { ToolData } from "./tool-calls/tool-data";
import styles from "./cloud-task-card.module.css";

/** What a task has made: its files to look at, and everything else as data. */
export function TaskResult({ data }: { readonly data: unknown }) {
  const t = useTranslate();
  // The Set drops repeated addresses, which would otherwise give two pieces the same key. Passing
  // this quick test isn't enough: isWebAddress is asked again at drawing, before new URL, which
  // throws on an address it can't parse.
  const files = [...new Set(Object.values(fieldsOf(data)).filter(seemsWebAddress))];
  // Null, a plain text or a number gets no fold. A list does, and its length is then the count in
  // the summary.
  const hasFields = typeof data === "object" && data !== null;
  return (
    <>
      <InSteps
        items={files}
        lines={4}
        stepClass={styles.furtherFiles}
        draw={(address) =>
          isWebAddress(address) && (
            <HeavyPiece key={address} lines={4}>
              <TaskFile url={new URL(address).href} />
            </HeavyPiece>
          )
        }
      />
      {hasFields && (
        <details className={styles.data} open={!files.some(isWebAddress)}>
          <summary>
            {t("chat.longRunningTask.viewResponseData")} ·{" "}
            {t("chat.longRunningTask.responseDataMeta", { count: Object.keys(data).length })}
          </summary>
          <div className={styles.tree}>
            <ToolData data={data} stringTruncateLength={96} shouldExpandNode={(level) => level < 2} />
          </div>
        </details>
      )}
    </>
  );
}

/**
 * Expects an address that already parses, as typeOf parses it again without a guard.
 */
function TaskFile({ url }: { readonly url: string }) {
  const t = useTranslate();
  return (
    <div>
      <div className={styles.type}>
        {typeOf(url)} · {t("chat.longRunningTask.outputFile")}
      </div>
      <div className={styles.file}>
        <AttachmentView attachment={{ url }} />
        {detectMediaKind(url) !== "image" && <CopyButton read={() => url} />}
      </div>
    </div>
  );
}

/** There may be a hundred thousand, so each is read only when it is drawn. */
const seemsWebAddress = (value: unknown): value is string =>
  typeof value === "string" && /^\s*https?:/i.test(value);

/**
 * Reads the path alone, so a path ending in "cup.pdf" gives "PDF" whatever query follows it. A
 * path without an extension gives "LINK".
 */
const typeOf = (url: string) => posixPath.extname(new URL(url).pathname).slice(1).toUpperCase() || "LINK";
