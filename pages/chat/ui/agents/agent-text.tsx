/*
 * Shows one text of an agent and turns it into a field in the same place. Whether the field is
 * open isn't kept here but derived from the edit in AgentEdits, so a half-written or refused text
 * is open again when the component is mounted anew. Opening, writing, saving and discarding all go
 * through that object, and the component adds what belongs to the screen: where the focus goes and
 * what counts as leaving. A text that was replaced is shown below until the user dismisses it,
 * whether the field is open or not.
 */
import clsx from "clsx";
import { type FocusEvent, type KeyboardEvent, type MouseEvent, useEffect, useRef, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { isComposing } from "#/pages/kit/is-composing";
import { isKeyboardFree } from "#/pages/kit/keyboard-holder";
import { LostValuesNote } from "#/pages/kit/lost-values-note";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { LongTextArea, LongTextInput } from "#/pages/preview/code/long-text-area";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";
import type { AgentEdits, AgentTextField } from "../../data/agents/agent-edits";
import { leaveField } from "./leave-field";
import styles from "./agent-text.module.css";

interface AgentTextProps {
  readonly edits: AgentEdits;
  readonly agentId: string;
  readonly field: AgentTextField;
  readonly label: string;
  readonly value: string;
  /** Stands there while there is no text. */
  readonly placeholder?: string;
  /** One line, that stands for the whole agent. */
  readonly isTitle?: boolean;
}

/** One text of an agent, to read and to change in its place. What the service refuses stays in the field. */
export function AgentText(props: AgentTextProps) {
  const { edits, agentId, field, label, value, placeholder, isTitle = false } = props;
  const t = useTranslate();
  const edit = useValue(edits.edit$(agentId, field));
  const replaced = useValue(edits.replaced$(agentId, field));
  // A refusal matters only while its text differs from the saved one. If "B" was refused and the
  // value has since become "B", nothing is left to tell and the field closes.
  const refused = edit?.kind === "failed" && edit.text !== value ? edit : undefined;
  // Until somebody writes there, it may change elsewhere.
  const text = edit?.kind === "opened" ? value : edit?.kind === "written" ? edit.text : refused?.text;
  // Compared with undefined, since an emptied field has the text "" and must stay open. An edit
  // that is being saved has no text here, so the field is closed meanwhile.
  const isOpen = text !== undefined;

  const opener = useRef<HTMLButtonElement>(null);
  const editor = useRef<HTMLDivElement>(null);
  // A request to the effect below, set just before the field opens or closes. As a ref it causes
  // no draw of its own, and the effect clears it so that it counts once.
  const movesFocus = useRef(false);
  // Separates a field opened by the user from one that is open because of an earlier edit: only
  // the first may take the focus as it mounts.
  const [isOpenedHere, setIsOpenedHere] = useState(false);
  const isRefused = refused !== undefined;
  useEffect(() => {
    // A text that is refused opens the field again, in place of the button that had the focus.
    const isLost = isRefused && isKeyboardFree();
    // Without a request, focus moves only for a refusal that finds the keyboard free. Somebody
    // typing in another field isn't interrupted.
    if (!movesFocus.current && !isLost) return;
    movesFocus.current = false;
    if (isOpen) editor.current!.querySelector<HTMLElement>("input, textarea")?.focus();
    else opener.current?.focus();
  }, [isOpen, isRefused]);

  function open(): void {
    movesFocus.current = true;
    setIsOpenedHere(true);
    // What is on its way may be refused, and then it is still here.
    if (edit) edits.write(agentId, field, value, value);
    else edits.open(agentId, field);
  }

  // Gives up the written text, also a refused one, and returns the focus to the pencil button.
  function close(): void {
    movesFocus.current = true;
    edits.discard(agentId, field);
  }

  // Needs an open field, as text is undefined otherwise. A refused text that nobody has touched
  // since counts as unchanged; once it is written to, the edit is no longer a failed one and
  // counts as changed.
  function leave(isDeliberate: boolean): void {
    const next = leaveField({ text: text!, savedText: value, hasChanged: !refused, isDeliberate });
    if (next === "stay") return;
    // Save and Enter bring the focus back to the pencil button. Leaving by a click elsewhere must
    // not, or it would pull the focus from where the user just went.
    movesFocus.current = isDeliberate;
    if (next === "save") void edits.save(agentId, field, text!);
    else edits.discard(agentId, field);
  }

  // Blur bubbles up from everything in the editor, so going from the text to the Save button
  // arrives here too and is no leaving. A click on something that takes no focus gives a null
  // target, which isn't contained, and so it does count.
  function leaveByFocus({ currentTarget, relatedTarget }: FocusEvent): void {
    // Whoever looks something up in another window comes back.
    if (document.hasFocus() && !currentTarget.contains(relatedTarget)) leave(false);
  }

  // Enter alone saves a title, which has one line. In a longer text it makes a new line, and
  // saving takes Ctrl or Cmd with it. While an input method is composing, both keys belong to it.
  function leaveByKey(event: KeyboardEvent): void {
    if (isComposing(event)) return;
    if (event.key === "Escape") close();
    else if (event.key === "Enter" && (isTitle || event.metaKey || event.ctrlKey)) {
      event.preventDefault();
      leave(true);
    }
  }

  // Links and buttons within the text keep their own click, and selecting a passage with the mouse
  // doesn't open the field.
  function openByClick({ target }: MouseEvent): void {
    if (!(target as Element).closest("a, button") && getSelection()!.isCollapsed) open();
  }

  const input = {
    value: text ?? "",
    // Passes the saved text of this draw along, so that the edit knows what it was written over.
    onChange: (changed: string) => edits.write(agentId, field, changed, value),
    onKeyDown: leaveByKey,
    placeholder,
    "aria-label": label,
    "aria-invalid": (text === "" && value !== "") || refused !== undefined || undefined,
  };
  const Heading = isTitle ? "h2" : "h3";
  return (
    <section className={clsx(styles.field, isTitle && styles.title)}>
      {!(isTitle && isOpen) && (
        <header className={styles.head}>
          <Heading>{isTitle ? shownLine(value) : label}</Heading>
          {!isOpen && (
            <IconButton
              ref={opener}
              className={styles.open}
              icon="i-hugeicons:pencil-edit-02"
              label={t("chatAgent.editField", { field: label })}
              tooltip={false}
              busy={edit?.kind === "saving"}
              onClick={open}
            />
          )}
        </header>
      )}
      {isOpen ? (
        <div ref={editor} className={styles.editor} onBlur={leaveByFocus}>
          {isTitle ? (
            <LongTextInput {...input} autoFocus={isOpenedHere} />
          ) : (
            <LongTextArea {...input} rows={4} spellCheck={false} autoFocus={isOpenedHere} />
          )}
          <footer className={styles.foot}>
            {refused && (
              <span role="alert" className={styles.failure}>
                {t("chatAgent.notSaved")}: {failureText(refused.error, t)}
              </span>
            )}
            <Button small variant="quiet" onClick={close}>
              {t("cancel")}
            </Button>
            <Button small onClick={() => leave(true)}>
              {t("save")}
            </Button>
          </footer>
        </div>
      ) : (
        !isTitle && (
          <div className={styles.text} onClick={openByClick}>
            {value ? (
              <ChatMarkdown content={value} showsMarkup />
            ) : (
              <p className={styles.none}>{placeholder}</p>
            )}
          </div>
        )
      )}
      {replaced !== undefined && (
        <LostValuesNote
          lost={[{ place: [], value: replaced, isReadable: true }]}
          onClose={() => edits.forgetReplaced(agentId, field)}
        />
      )}
    </section>
  );
}
