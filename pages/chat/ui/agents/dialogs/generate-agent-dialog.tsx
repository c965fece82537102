/*
 * Turns a short description into an agent by way of the backend's text generation and hands the
 * result to the caller. The dialog stays open with the description after any failure, so the user
 * can try again, and closes once the caller has taken the agent. As both steps take time, it
 * checks after each wait whether it is still shown.
 */
import { useState } from "react";
import { failureText } from "#/pages/client/failure-text";
import { detectPaymentRequired } from "#/pages/client/payment-required";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Field } from "#/pages/kit/fields/field";
import { TextArea } from "#/pages/kit/fields/text-area";
import { toast } from "#/pages/kit/toast";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useLeaveDraft } from "#/pages/kit/use-leave-draft";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { generateAgent } from "../../../data/agents/agent-generation";
import type { AgentProposal } from "../../../data/transport/chat-agent";
import type { ChatBackend } from "../../../data/transport/chat-backend";

interface GenerateAgentDialogProps {
  readonly backend: Pick<ChatBackend, "generateText">;
  /** Makes the agent the user's. */
  readonly onGenerated: (agent: AgentProposal) => Promise<void>;
  readonly onClose: () => void;
}

/**
 * Limits the field and stands in the counter, as in "120 / 500". The counter includes spaces, but
 * the button needs more than those: three spaces read "3 / 500" and Generate stays disabled.
 */
const longestDescription = 500;

/** Makes an agent from a sentence. Whoever closes the dialog gives up what is under way. */
export function GenerateAgentDialog({ backend, onGenerated, onClose }: GenerateAgentDialogProps) {
  const t = useTranslate();
  const language = useLanguage();
  const [description, setDescription] = useState("");
  const [isBusy, setIsBusy] = useState(false);
  const isShown = useIsShown();
  // Spaces alone are no draft worth asking about.
  const leave = useLeaveDraft(description.trim() !== "", description, onClose);

  async function generate(): Promise<void> {
    setIsBusy(true);
    try {
      const agent = await generateAgent(backend, description, language);
      // Closing up to this point drops the result, and no agent is added. Once onGenerated below
      // has begun, closing no longer stops it, and the success message appears all the same.
      if (!isShown()) return;
      // There was an answer, but no agent could be made of it.
      if (!agent) {
        toast.error(t("chatAgent.aiGenerate.parseFailed"));
        return;
      }
      await onGenerated(agent);
      toast.success(t("chatAgent.aiGenerate.success"));
      if (isShown()) onClose();
    } catch (error) {
      // Logged even when the dialog is gone, while the message to the user is left out then.
      console.error("AI generate agent failed:", error);
      // Without credits another try fails too.
      const needsPayment = detectPaymentRequired(error) !== undefined;
      if (isShown()) toast.error(needsPayment ? failureText(error, t) : t("chatAgent.aiGenerate.failed"));
    } finally {
      // Runs after the early returns above too, so the button doesn't stay busy when no agent came
      // out.
      setIsBusy(false);
    }
  }

  return (
    <Dialog
      title={t("chatAgent.aiGenerate.title")}
      onClose={leave}
      actions={
        <>
          <Button onClick={onClose}>{t("cancel")}</Button>
          <Button
            variant="primary"
            busy={isBusy}
            disabled={!description.trim()}
            onClick={() => void generate()}
          >
            {t(isBusy ? "chatAgent.aiGenerate.generating" : "chatAgent.aiGenerate.generate")}
          </Button>
        </>
      }
    >
      <Field
        label={t("chatAgent.aiGenerate.hint")}
        hint={`${description.length} / ${longestDescription}`}
        disabled={isBusy}
      >
        <TextArea
          rows={4}
          maxLength={longestDescription}
          placeholder={t("chatAgent.aiGenerate.placeholder")}
          value={description}
          onChange={setDescription}
        />
      </Field>
    </Dialog>
  );
}
