/*
 * Watches the state of a project's saves and draws a warning only while that state is failed. The
 * button flushes the saves, and the note goes away by itself once the state is another.
 */
import { failureText } from "#/pages/client/failure-text";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";

/** Says why changes haven't reached the cloud. They are sent again by themselves, or at once with the button. */
export function UnsavedNote({ open }: { readonly open: Pick<OpenProject, "project"> }) {
  const t = useTranslate();
  const { saves } = open.project;
  const state = useValue(saves.state$);
  const { isBusy, run } = useAction();
  // This has to come after the hooks, since React needs the same ones in every render, with or
  // without a note.
  if (state.kind !== "failed") return null;
  return (
    <Note
      tone="warning"
      action={
        <Button small busy={isBusy} onClick={() => void run(() => saves.flush())}>
          {t("retry")}
        </Button>
      }
    >
      {t("webIde.notSaved", { error: failureText(state.error, t) })}
    </Note>
  );
}
