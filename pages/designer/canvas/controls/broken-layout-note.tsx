/*
 * Warns about a layout and offers one button that opens the file at `path`. The note goes away
 * once the file has opened, and since that is remembered in the component alone, it is back when
 * the component is mounted anew.
 */
import { useState } from "react";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useDesigner } from "../designer-context";
import styles from "./canvas-head.module.css";

/** Leads to the comments that a layout held which nobody can read. They stand nowhere else. */
export function BrokenLayoutNote({ path }: { readonly path: string }) {
  const t = useTranslate();
  const { ide } = useDesigner().services;
  const { run } = useAction();
  const [isSeen, setSeen] = useState(false);
  if (isSeen) return null;
  // The order matters: where opening fails, the `await` throws, `setSeen` is never reached, and
  // the note stays for another try.
  const view = async () => {
    await ide.openResource(path);
    setSeen(true);
  };
  return (
    <div className={styles.note}>
      <Note
        tone="warning"
        action={<Button onClick={() => void run(view)}>{t("designer.viewLayout")}</Button>}
      >
        {t("designer.layoutBroken")}
      </Note>
    </div>
  );
}
