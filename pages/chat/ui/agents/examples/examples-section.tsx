/*
 * Shows an agent's examples and opens the dialog that edits them. With examples there is a small
 * edit button in the head and the list below; without any, one wide button takes the place of
 * both. Either button sets the same flag, which the dialog's onClose clears again. Saving and
 * choosing are passed through to the parent.
 */
import { useState } from "react";
import type { AgentExample } from "#/pages/client/records/agent";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import type { SenderPrefill } from "../../../data/conversations/conversation";
import { AgentExamples } from "./agent-examples";
import { ExamplesDialog } from "./examples-dialog";
import section from "../agent-detail.module.css";

interface ExamplesSectionProps {
  readonly examples: readonly AgentExample[];
  readonly slotConfig: unknown;
  /** Fails when the service refuses them. */
  readonly onSave: (examples: readonly AgentExample[]) => Promise<void>;
  /**
   * Goes to the list of examples alone; the editing dialog has no part in it.
   */
  readonly onChoose: (prefill: SenderPrefill) => void;
}

/** An agent's examples, to begin with or to change. */
export function ExamplesSection({ examples, slotConfig, onSave, onChoose }: ExamplesSectionProps) {
  const t = useTranslate();
  // The dialog is mounted only while this is true. Each opening therefore starts with a fresh
  // draft from the current examples, and closing throws the old draft away.
  const [isEditing, setIsEditing] = useState(false);
  const edit = () => setIsEditing(true);
  return (
    <section className={section.section}>
      <header className={section.sectionHead}>
        <h3>{t("chatAgent.examples.label")}</h3>
        {examples.length > 0 && (
          <Button small variant="quiet" onClick={edit}>
            {t("chatAgent.edit")}
          </Button>
        )}
      </header>
      {examples.length > 0 ? (
        <AgentExamples examples={examples} onChoose={onChoose} />
      ) : (
        <Button block icon="i-hugeicons:add-01" onClick={edit}>
          {t("chatAgent.examples.empty")}
        </Button>
      )}
      {isEditing && (
        <ExamplesDialog
          examples={examples}
          slotConfig={slotConfig}
          onSave={onSave}
          onClose={() => setIsEditing(false)}
        />
      )}
    </section>
  );
}
