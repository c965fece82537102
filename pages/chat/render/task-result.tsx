import { posixPath } from "#/base/posix-path";
import { fieldsOf } from "#/base/read-fields";
import { isWebAddress } from "#/base/web-address";
import { detectMediaKind } from "#/pages/client/media-kind";
import { CopyButton } from "#/pages/kit/copy-button";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { WhenSeen } from "#/pages/kit/when-seen";
import { AttachmentView } from "#/pages/preview/files/attachment-view";
import { filesAtOnce } from "./files-at-once";
import { ToolData } from "./tool-data";
import styles from "./cloud-task-card.module.css";

/** What a task has made: its files to look at, and everything else as data. */
export function TaskResult({ data }: { readonly data: unknown }) {
  const t = useTranslate();
  const texts = Object.values(fieldsOf(data)).filter((value) => typeof value === "string");
  const files = [...new Set(texts.filter(isWebAddress).map((address) => new URL(address).href))];
  const hasFields = typeof data === "object" && data !== null;
  return (
    <>
      <InSteps
        items={files}
        lines={4}
        stepClass={styles.furtherFiles}
        draw={(url, index) => (
          <WhenSeen key={url} isFarOff={index >= filesAtOnce} lines={4}>
            <div>
              <div className={styles.type}>
                {typeOf(url)} · {t("chat.longRunningTask.outputFile")}
              </div>
              <div className={styles.file}>
                <AttachmentView attachment={{ url }} />
                {detectMediaKind(url) !== "image" && <CopyButton read={() => url} />}
              </div>
            </div>
          </WhenSeen>
        )}
      />
      {hasFields && (
        <details className={styles.data} open={files.length === 0}>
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

const typeOf = (url: string) => posixPath.extname(new URL(url).pathname).slice(1).toUpperCase() || "LINK";
