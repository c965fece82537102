/*
 * Asks for a name and a title and turns the script of a node into a task block of its own. Both
 * fields start from what the node is called, and every render checks the name that results. On
 * converting, the place of the node is kept, the editor makes the block, and the canvas goes on
 * with it in that place.
 */
import { useState } from "react";
import { blockNameRefusal } from "#/pages/designer/blocks/block-name-refusal";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import {
  defaultBlockNameFromTitle,
  freeNameFor,
  nonDefaultScriptletTitle,
} from "#/pages/flow/model/manifest-name";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Field } from "#/pages/kit/fields/field";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { LongTextInput } from "#/pages/preview/code/long-text-area";
import { useDesigner } from "../designer-context";

interface ConvertDialogProps {
  readonly node: NodeStore;
  readonly onClose: () => void;
}

/** Makes a block of a node's script, which all flows can use. Its name follows from the title, if not from the node's. */
export function ConvertDialog({ node, onClose }: ConvertDialogProps) {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const designer = useDesigner();
  const { editor } = designer.services.project;
  // Taken once, when the dialog opens. A title that changes later doesn't overwrite what people
  // are typing.
  const [defaults] = useState(() => {
    const title = node.meta.$.title.peek();
    return {
      name: defaultBlockNameFromTitle(title || node.nodeId),
      title: nonDefaultScriptletTitle(title) ?? "",
    };
  });
  // An empty default becomes undefined, which lets the name follow the title until somebody types
  // one.
  const [typedName, setTypedName] = useState(defaults.name || undefined);
  const [title, setTitle] = useState(defaults.title);
  const { isBusy, run } = useAction();
  const refusalOf = (wanted: string) => blockNameRefusal(editor, "task", wanted);
  // A blank title proposes an empty name, with which nothing can be converted.
  const proposedName = title.trim() && freeNameFor(title, (each) => refusalOf(each) !== undefined);
  // Only undefined falls through to the proposal. A name that people have emptied stays empty.
  const name = typedName ?? proposedName;
  const refusal = refusalOf(name);

  async function convert(): Promise<void> {
    // The form can be submitted without the button, so that its being disabled isn't enough.
    if (!name || refusal) return;
    // Read before the conversion, for the new block to take over afterwards.
    const place = node.ui.uiData$.peek();
    const isDone = await run(async () => {
      const id = await editor.convertToTaskBlock(designer.flow, node.meta, name, title || undefined);
      const block = id === undefined ? undefined : designer.nodes.peek(id);
      if (!block) return;
      block.ui.setUIData(place);
      designer.goOnWith([block]);
    });
    if (isDone) onClose();
  }

  return (
    <Dialog
      title={words("nodeActions.convertToSharedBlock")}
      onClose={onClose}
      actions={
        <Button
          variant="primary"
          busy={isBusy}
          disabled={!name || refusal !== undefined}
          onClick={() => void convert()}
        >
          {words("nodeActions.convert")}
        </Button>
      }
    >
      <form
        onSubmit={(event) => {
          // The browser would otherwise send the form and load the page anew.
          event.preventDefault();
          void convert();
        }}
      >
        <Field label={words("nodeActions.blockName")} required error={refusal && t(refusal, { name })}>
          <LongTextInput
            value={name}
            placeholder={words("inputHandleEditor.unset")}
            onChange={setTypedName}
          />
        </Field>
        <Field label={words("nodeActions.blockTitle")}>
          <LongTextInput
            value={title}
            placeholder={name || words("inputHandleEditor.unset")}
            onChange={setTitle}
          />
        </Field>
        <button type="submit" hidden />
      </form>
    </Dialog>
  );
}
