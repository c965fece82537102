import { useState } from "react";
import { renameManifest } from "#/pages/designer/blocks/block-edits";
import { blockNameRefusal } from "#/pages/designer/blocks/block-name-refusal";
import { useTextChange } from "#/pages/designer/kit/use-text-change";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { Field } from "#/pages/kit/fields/field";
import { TextInput } from "#/pages/kit/fields/text-input";
import { FormDialog } from "#/pages/kit/form-dialog";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import type { OpenIde } from "../open-ide";

interface BlockDialogProps {
  readonly open: OpenIde;
  /** The block that gets other names; nothing for a new one. */
  readonly block?: SubflowBlockMeta;
  readonly onClose: () => void;
}

/** Asks what a block is called: for people, and for the nodes that name it. */
export function BlockDialog({ open, block, onClose }: BlockDialogProps) {
  const t = useTranslate();
  const [name, setName] = useState(block?.manifestName ?? "");
  const [title, setTitle] = useState(block?.$.title.peek() ?? "");
  const { isBusy, run } = useAction();
  const changeText = useTextChange();
  const { editor } = open.project;
  const refusal = name === block?.manifestName ? undefined : blockNameRefusal(editor, "subflow", name);
  const action = t(block ? "webIde.rename" : "create");

  async function submit(): Promise<void> {
    await run(async () => {
      const named = block ? await renameManifest({ ...open }, block, name) : await editor.createSubflow(name);
      if (title !== (named.$.title.peek() ?? "")) {
        const { translations } = named.packageMeta;
        changeText(() => translations.setField(named.manifest.$$.title, title.trim() || undefined));
      }
      if (!block) await open.ide.openResource(named.manifestPath);
      onClose();
    });
  }

  return (
    <FormDialog
      title={block ? action : t("webIde.createBlock")}
      action={action}
      isBusy={isBusy}
      disabled={!name || refusal !== undefined}
      onSubmit={() => void submit()}
      onClose={onClose}
    >
      <Field label={t("explorers.dirName")} error={refusal && t(refusal, { name })}>
        <TextInput value={name} placeholder={t("explorers.dirNamePlaceholder")} onChange={setName} />
      </Field>
      <Field label={t("explorers.displayTitle")}>
        <TextInput value={title} placeholder={t("explorers.displayTitlePlaceholder")} onChange={setTitle} />
      </Field>
    </FormDialog>
  );
}
