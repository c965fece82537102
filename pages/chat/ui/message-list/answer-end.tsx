import { useState } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useMessageContext } from "../../render/message-context";
import heardOnly from "#/pages/kit/heard-only.module.css";

/** Tells those who can't see it that an answer has come to its end, whatever end that is. */
export function AnswerEnd() {
  const t = useTranslate();
  const isAnswering = useValue(useMessageContext().isRunning$);
  const [seen, setSeen] = useState({ isAnswering, hasEnded: false });
  if (seen.isAnswering !== isAnswering) setSeen({ isAnswering, hasEnded: !isAnswering });
  return (
    <p role="status" className={heardOnly.text}>
      {seen.hasEnded && t("chat.response-ended")}
    </p>
  );
}
