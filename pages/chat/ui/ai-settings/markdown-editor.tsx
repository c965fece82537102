/*
 * Switches between a text area and the rendered Markdown of the same text. The text belongs to the
 * parent and only the chosen tab is kept here, so going to the preview and back loses nothing.
 */
import { useState } from "react";
import { TextArea } from "#/pages/kit/fields/text-area";
import { Tabs } from "#/pages/kit/tabs";
import { useTranslate } from "#/pages/kit/use-translate";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";
import styles from "./markdown-editor.module.css";

interface MarkdownEditorProps {
  readonly label: string;
  readonly placeholder: string;
  /**
   * The preview treats a text of nothing but blanks as empty and shows a notice instead, though
   * the text itself is left as it is.
   */
  readonly value: string;
  readonly onChange: (text: string) => void;
}

/** A text to write, and to see as it will be read. */
export function MarkdownEditor({ label, placeholder, value, onChange }: MarkdownEditorProps) {
  const t = useTranslate();
  // Each mounting begins with editing; the chosen tab isn't remembered beyond that.
  const [side, setSide] = useState<"edit" | "preview">("edit");
  return (
    <Tabs
      label={label}
      value={side}
      tabs={[
        { value: "edit", label: t("chat.edit") },
        { value: "preview", label: t("chat.preview") },
      ]}
      onChange={setSide}
    >
      <div className={styles.side}>
        {side === "edit" ? (
          <TextArea rows={4} aria-label={label} placeholder={placeholder} value={value} onChange={onChange} />
        ) : value.trim() ? (
          <ChatMarkdown content={value} />
        ) : (
          <p className={styles.none}>{t("chat.not-preview")}</p>
        )}
      </div>
    </Tabs>
  );
}
