/*
 * Lets the user copy or edit an agent as JSON and saves just what was changed. The text is
 * compared with the agent as it was when the dialog opened, both to tell whether there is a draft
 * and to find the changes. Saving reads the text first, and a text that can't be read or a refusal
 * by the service becomes a note above the field, with the dialog still open.
 */
import { useState } from "react";
import { errorMessageOf } from "#/base/error-message";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Note } from "#/pages/kit/note";
import { useCopy } from "#/pages/kit/use-copy";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useLeaveDraft } from "#/pages/kit/use-leave-draft";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextArea } from "#/pages/preview/code/long-text-area";
import { agentToJson, readAgentJson } from "../../../data/agents/agent-json";
import type { ChatAgent } from "../../../data/transport/chat-agent";
import styles from "./agent-json-dialog.module.css";

interface AgentJsonDialogProps {
  readonly agent: ChatAgent;
  /** Fails when the service refuses the changes. */
  readonly onSave: (changes: Partial<ChatAgent>, before: ChatAgent) => Promise<void>;
  readonly onClose: () => void;
}

/** An agent's whole record, to share or to change. It stays open until what was written is saved. */
export function AgentJsonDialog({ agent, onSave, onClose }: AgentJsonDialogProps) {
  const t = useTranslate();
  const copy = useCopy();
  // It may change elsewhere meanwhile.
  const [opened] = useState(agent);
  // Computed on each draw but from the same record, so any difference from it is the user's
  // writing.
  const first = agentToJson(opened);
  const [json, setJson] = useState(first);
  // Used when the dialog itself is closed. The Cancel button calls onClose directly.
  const leave = useLeaveDraft(json !== first, agent.name, onClose);
  const [failure, setFailure] = useState<string>();
  const [isBusy, setIsBusy] = useState(false);
  const isShown = useIsShown();

  async function save(): Promise<void> {
    // A failed read has already set its note, so there is nothing left to do here.
    const changes = read();
    if (!changes) return;
    setIsBusy(true);
    try {
      // With no changes the service isn't called and the dialog simply closes. The changes go
      // together with the record they were measured against, even if the agent has changed
      // elsewhere since.
      if (Object.keys(changes).length > 0) await onSave(changes, opened);
      // The user may have closed the dialog during the wait, and onClose must not run a second
      // time.
      if (isShown()) onClose();
    } catch (error) {
      setFailure(failureText(error, t));
      // Lifted only after a failure, since success closes the dialog.
      setIsBusy(false);
    }
  }

  // Returns the changes, or undefined after setting a note. Text without an agent in it gets the
  // general message, and an error thrown while reading brings its own.
  function read(): Partial<ChatAgent> | undefined {
    let message = t("chatAgent.noAgentInJson");
    try {
      const changes = readAgentJson(json, opened);
      if (changes) return changes;
    } catch (error) {
      message = errorMessageOf(error);
    }
    setFailure(t("chatAgent.jsonError", { message }));
    return undefined;
  }

  return (
    <Dialog
      title={t("chatAgent.jsonEditor")}
      width={900}
      onClose={leave}
      actions={
        <>
          <Button icon="i-hugeicons:copy-01" className={styles.copy} onClick={() => void copy(json)}>
            {t("copy")}
          </Button>
          <Button onClick={onClose}>{t("cancel")}</Button>
          <Button variant="primary" busy={isBusy} onClick={() => void save()}>
            {t("save")}
          </Button>
        </>
      }
    >
      <div className={styles.content}>
        {failure && <Note tone="danger">{failure}</Note>}
        <LongTextArea
          className={styles.json}
          aria-label={t("chatAgent.jsonEditor")}
          spellCheck={false}
          autoFocus
          value={json}
          onChange={(text) => {
            setJson(text);
            // The note was about the text before this change.
            setFailure(undefined);
          }}
        />
      </div>
    </Dialog>
  );
}
