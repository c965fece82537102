/*
 * Shows the data of one tool call as a JSON tree in a dialog, with a button that copies it. The
 * tree and the copy differ: metadata appears in the tree but is left out of the copied text.
 */
import { Dialog } from "#/pages/kit/dialog";
import { IconButton } from "#/pages/kit/icon-button";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { JsonViewer } from "#/pages/preview/json/json-viewer";
import type { ToolCallBubble } from "./bubble";
import { toolCallData } from "./tool-call-data";
import styles from "./tool-call-dialog.module.css";

interface ToolCallDialogProps {
  readonly bubble: ToolCallBubble;
  /** The tool's. */
  readonly title: string;
  readonly onClose: () => void;
}

/** What a tool was given, and what it has answered. */
export function ToolCallDialog({ bubble, title, onClose }: ToolCallDialogProps) {
  const t = useTranslate();
  const copy = useCopy();
  // Takes metadata out first, so that `copied` can go to the clipboard as it is.
  const { metadata, ...copied } = toolCallData(bubble);
  // Puts metadata back as the last field, and only if there is any, so the tree gets no empty
  // entry for it.
  const data = { ...copied, ...(metadata !== undefined && { metadata }) };
  return (
    <Dialog
      width={800}
      title={title}
      extra={
        <>
          <span className={styles.what}>{t("chat.mcp.request-details")}</span>
          <IconButton
            label={t("chat.mcp.copy-json-content")}
            icon="i-hugeicons:copy-01"
            onClick={() => void copy(JSON.stringify(copied, null, 2), t("chat.mcp.copy-success"))}
          />
        </>
      }
      onClose={onClose}
    >
      <JsonViewer data={data} disableTopLevelExpand shouldExpandNode={(level) => level < 3} />
    </Dialog>
  );
}
