/*
 * Shows what a tool call was given and what it answered as a tree in a dialog, with a button to
 * copy it. A call that runs a block and names both package and block goes through BlockCallDialog,
 * which looks for the block's title; any other goes straight to CallDialog. Both ways end in
 * CallDialog, which does the drawing.
 */
import { indentedJson } from "#/base/json";
import { fieldsOf, textOf } from "#/base/read-fields";
import { Dialog } from "#/pages/kit/dialog";
import { IconButton } from "#/pages/kit/icon-button";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { usePackageInfo } from "#/pages/packages/use-package-info";
import type { ToolCallBubble } from "../bubble";
import { toolCallData } from "./tool-call-data";
import { ToolData } from "./tool-data";
import styles from "./tool-call-dialog.module.css";

interface ToolCallDialogProps {
  readonly bubble: ToolCallBubble;
  /** The tool's. */
  readonly title: string;
  readonly onClose: () => void;
}

/** What a tool was given, and what it has answered. */
export function ToolCallDialog(props: ToolCallDialogProps) {
  const { toolName, input } = props.bubble.call;
  const packageName = textOf(fieldsOf(input).packageName);
  const blockName = textOf(fieldsOf(input).blockName);
  // The choice is made between components because the lookup is a hook, which can't be called
  // under a condition. If either name is missing or empty, the tool's title stays.
  if (toolName !== "zavik_execute_block" || !packageName || !blockName) return <CallDialog {...props} />;
  return <BlockCallDialog {...props} packageName={packageName} blockName={blockName} />;
}

interface BlockCallDialogProps extends ToolCallDialogProps {
  readonly packageName: string;
  readonly blockName: string;
}

/** People know a block by its own name, and not by that of the tool that runs them all. */
function BlockCallDialog({ packageName, blockName, ...props }: BlockCallDialogProps) {
  const { info } = usePackageInfo(packageName);
  // Undefined while there is no info, and also when the package lists no block of that name.
  const block = info?.blocks.find((each) => each.blockName === blockName);
  // A block that is found but has no title goes by its name, such as "brew". A block that isn't
  // found leaves the title that was passed in.
  return <CallDialog {...props} title={block ? block.title || blockName : props.title} />;
}

function CallDialog({ bubble, title, onClose }: ToolCallDialogProps) {
  const t = useTranslate();
  const copy = useCopy();
  // Sets metadata apart, so that the copied text holds the input, the output and the error without
  // it.
  const { metadata, ...copied } = toolCallData(bubble);
  // For the tree alone, metadata is added again, as the last field and only when there is any.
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
            onClick={() =>
              void copy(indentedJson(copied), t("chat.mcp.copy-success"), t("chat.mcp.copy-failed"))
            }
          />
        </>
      }
      onClose={onClose}
    >
      <ToolData data={data} stringTruncateLength={200} shouldExpandNode={(level) => level < 3} />
    </Dialog>
  );
}
