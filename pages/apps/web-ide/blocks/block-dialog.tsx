/*
 * Asks for the title and the name of a subflow, either to create it or to rename it. The name is
 * worked out from the title on each render until one is typed, and a refused name disables the
 * form. Submitting creates or renames the manifest first, then writes the title to the result, and
 * closes the dialog last.
 */
import { useState } from "react";
import { renameManifest } from "#/pages/designer/blocks/block-edits";
import { blockNameRefusal } from "#/pages/designer/blocks/block-name-refusal";
import { useTextChange } from "#/pages/designer/kit/use-text-change";
import { freeNameFor } from "#/pages/flow/model/manifest-name";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { Field } from "#/pages/kit/fields/field";
import { FormDialog } from "#/pages/kit/form-dialog";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextInput } from "#/pages/preview/code/long-text-area";
import { useWebStore } from "#/pages/session/web-store-provider";
import type { OpenIde } from "../open-ide";
import { projectsStoreOf } from "../projects-store";

interface BlockDialogProps {
  readonly open: OpenIde;
  /** The block that gets other names; nothing for a new one. */
  readonly block?: SubflowBlockMeta;
  readonly onClose: () => void;
}

/**
 * Asks what a block is called: for people, and for the nodes that name it. The second follows from the first until
 * somebody changes it. A project's first block is called like the project, unless somebody knows better.
 */
export function BlockDialog({ open, block, onClose }: BlockDialogProps) {
  const t = useTranslate();
  const { editor, project, workspace } = open.project;
  const projects = projectsStoreOf(useWebStore());
  // Runs once, when the dialog mounts, so it peeks: a title that changes elsewhere later does not
  // overwrite what is being typed.
  const [title, setTitle] = useState(() => {
    if (block) return block.$.title.peek() ?? "";
    if (workspace.packageMeta.subflowBlocks.byName.$.peek().size > 0) return "";
    return projects.projects$.peek().find(({ id }) => id === project.projectId)?.name ?? "";
  });
  const [typedName, setTypedName] = useState<string>();
  const { isBusy, run } = useAction();
  const changeText = useTextChange();
  // A block's present name is let through before the check, because the block itself already takes
  // it. Otherwise one could not change the title alone.
  const refusalOf = (wanted: string) =>
    wanted === block?.manifestName ? undefined : blockNameRefusal(editor, "subflow", wanted);
  // When renaming, the present name is proposed and a new title does not alter it. For a new block
  // the title leads, and freeNameFor gets a test for names that would be refused.
  const proposedName = block?.manifestName ?? freeNameFor(title, (each) => refusalOf(each) !== undefined);
  // Undefined means that nobody has typed a name, an empty string that it was cleared. Both fall
  // back to the proposal here, while the field uses ?? and so stays empty, with the proposal as
  // its placeholder.
  const name = typedName || proposedName;
  const refusal = refusalOf(name);
  const action = t(block ? "webIde.rename" : "create");

  async function submit(): Promise<void> {
    // A step that throws skips the rest, so the dialog is not closed when creating or renaming
    // fails.
    await run(async () => {
      const named = block ? await renameManifest({ ...open }, block, name) : await editor.createSubflow(name);
      // Written only when it differs, so that changing the name alone makes no edit to the title.
      // Clearing "Tea", or leaving only spaces, sets undefined and not an empty text.
      if (title !== (named.$.title.peek() ?? "")) {
        const { translations } = named.packageMeta;
        changeText(() => translations.setField(named.manifest.$$.title, title.trim() || undefined));
      }
      // Only a new block is opened, and the dialog stays until that is done.
      if (!block) await open.ide.openResource(named.manifestPath);
      onClose();
    });
  }

  return (
    <FormDialog
      title={block ? action : t("webIde.createBlock")}
      action={action}
      isBusy={isBusy}
      disabled={refusal !== undefined}
      onSubmit={() => void submit()}
      onClose={onClose}
    >
      <Field label={t("explorers.displayTitle")}>
        <LongTextInput
          value={title}
          placeholder={refusal ? t("explorers.displayTitlePlaceholder") : name}
          onFocus={({ currentTarget }) => currentTarget.select()}
          onChange={setTitle}
        />
      </Field>
      <Field label={t("explorers.dirName")} error={refusal && t(refusal, { name })}>
        <LongTextInput value={typedName ?? proposedName} placeholder={proposedName} onChange={setTypedName} />
      </Field>
    </FormDialog>
  );
}
