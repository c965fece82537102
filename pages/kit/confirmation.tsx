import { type ReactNode, useRef } from "react";
import { cell } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { Button } from "./button";
import { Modal, ModalDescription, ModalTitle } from "./modal";
import { useTranslate } from "./use-translate";
import { useValue } from "./use-value";
import { keepPlace } from "./way-back";
import styles from "./confirmation.module.css";

interface Question {
  /** What is about to happen, such as "Delete Conversation". */
  readonly title: string;
  /** To what, as the user calls it. */
  readonly object: string;
  readonly consequence?: ReactNode;
  /** The words on the button that does it. */
  readonly action: string;
  /** It can't be undone. */
  readonly danger?: boolean;
}

interface AskedQuestion extends Question {
  readonly answer: (isConfirmed: boolean) => void;
}

const questions$ = cell<readonly AskedQuestion[]>([]);

/** Asks whether something shall really happen, and lets it happen only then. */
export async function confirmAction(question: Question, work: () => unknown): Promise<void> {
  const goBack = keepPlace();
  try {
    if (await askWhether(question)) await work();
  } finally {
    requestAnimationFrame(goBack); // what was deleted is gone from the page by then, and the keyboard with it
  }
}

/** Asks the same, and answers what the user has decided: for those who do something either way. */
export function askWhether(question: Question): Promise<boolean> {
  return new Promise((resolve) => {
    const answer = (isConfirmed: boolean) => {
      questions$.set(questions$.peek().filter((each) => each !== asked));
      resolve(isConfirmed);
    };
    const asked = { ...question, answer };
    questions$.set([...questions$.peek(), asked]);
  });
}

/** Shows what is asked, one question at a time. */
export function Confirmations() {
  const question = useValue(questions$)[0];
  return question && <Confirmation {...question} />;
}

function Confirmation({ title, object, consequence, action, danger = false, answer }: AskedQuestion) {
  const t = useTranslate();
  const harmless = useRef<HTMLButtonElement>(null);
  return (
    <Modal isQuestion className={styles.question} initialFocus={harmless} onClose={() => answer(false)}>
      <ModalTitle className={styles.title}>{shownLine(title)}</ModalTitle>
      <ModalDescription render={<div />} className={styles.text}>
        <strong>{shownLine(object)}</strong>
        {consequence && <p>{consequence}</p>}
      </ModalDescription>
      <div className={styles.actions}>
        <Button ref={harmless} onClick={() => answer(false)}>
          {t("cancel")}
        </Button>
        <Button variant="primary" danger={danger} onClick={() => answer(true)}>
          {action}
        </Button>
      </div>
    </Modal>
  );
}
