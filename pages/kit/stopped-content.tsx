import { Button } from "./button";
import { Note } from "./note";
import { useTranslate } from "./use-translate";

/** Takes the place of a document that had to be ended. */
export function StoppedContent({ onStart }: { readonly onStart: () => void }) {
  const t = useTranslate();
  const start = (
    <Button small onClick={onStart}>
      {t("chat.iframe.start")}
    </Button>
  );
  return (
    <Note tone="warning" action={start}>
      {t("chat.iframe.stopped")}
    </Note>
  );
}
