import { useState } from "react";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { NameError } from "#/pages/flow/workspace/files/new-name";
import { renameManifest } from "#/pages/designer/blocks/block-edits";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Field } from "#/pages/kit/fields/field";
import { TextInput } from "#/pages/kit/fields/text-input";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import type { OpenIde } from "../open-ide";

interface BlockDialogProps {
  readonly open: OpenIde;
  /** The block that gets other names; nothing for a new one. */
  readonly block?: SubflowBlockMeta;
  readonly onClose: () => void;
}

const problemTexts = { invalid: "explorers.dirInvalid", taken: "explorers.dirExists" } as const;

/** Asks what a block is called: for people, and for the nodes that name it. */
export function BlockDialog({ open, block, onClose }: BlockDialogProps) {
  const t = useTranslate();
  const [name, setName] = useState(block?.manifestName ?? "");
  const [title, setTitle] = useState(block?.$.title.peek() ?? "");
  const { isBusy, run } = useAction();
  const { editor } = open.project;
  const problem =
    name === block?.manifestName ? undefined : findProblem(() => editor.checkName("subflow", name));
  const action = t(block ? "webIde.rename" : "create");

  async function submit(): Promise<void> {
    if (problem) return;
    await run(async () => {
      const named = block ? await renameManifest({ ...open }, block, name) : await editor.createSubflow(name);
      if (title !== (named.$.title.peek() ?? "")) {
        named.packageMeta.translations.setField(named.manifest.$$.title, title.trim() || undefined);
      }
      if (!block) await open.ide.openResource(named.manifestPath);
      onClose();
    });
  }

  return (
    <Dialog
      title={block ? action : t("webIde.createBlock")}
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t("cancel")}</Button>
          <Button
            variant="primary"
            busy={isBusy}
            disabled={problem !== undefined}
            onClick={() => void submit()}
          >
            {action}
          </Button>
        </>
      }
    >
      <form
        onSubmit={(event) => {
          event.preventDefault();
          void submit();
        }}
      >
        <Field
          label={t("explorers.dirName")}
          error={problem && problem !== "empty" ? t(problemTexts[problem]) : undefined}
        >
          <TextInput value={name} placeholder={t("explorers.dirNamePlaceholder")} onChange={setName} />
        </Field>
        <Field label={t("explorers.displayTitle")}>
          <TextInput value={title} placeholder={t("explorers.displayTitlePlaceholder")} onChange={setTitle} />
        </Field>
        <input type="submit" hidden />
      </form>
    </Dialog>
  );
}

function findProblem(check: () => void): NameError["problem"] | undefined {
  try {
    check();
    return undefined;
  } catch (error) {
    if (error instanceof NameError) return error.problem;
    throw error;
  }
}
