/*
 * Lets authors create, open and delete the script that draws a block's custom view. The render
 * field of the manifest holds its path, relative to the folder of the manifest, and decides what
 * the row offers: a button to open the script and an action to delete it, or a button to create
 * one. Each of these runs through the same useAction.
 */
import { isPathInside, posixPath } from "#/base/posix-path";
import type { DesignerServices } from "#/pages/designer/core/designer-services";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { TaskBlockMeta } from "#/pages/flow/model/package/task-block-meta";
import { confirmAction } from "#/pages/kit/confirmation";
import { useAction } from "#/pages/kit/use-action";
import { useValue } from "#/pages/kit/use-value";
import { SettingsRow } from "./settings-row";

interface CustomViewRowProps {
  readonly block: TaskBlockMeta;
  readonly services: Pick<DesignerServices, "project" | "ide">;
}

/** For authors to begin with. */
const newView = `export default {
  setup(element, { nodeId }) {
    element.textContent = nodeId;
  },
};
`;

/** The code by which a block draws on its nodes. */
export function CustomViewRow({ block, services }: CustomViewRowProps) {
  const words = useDesignerTexts();
  const { isBusy, run } = useAction();
  const { files } = services.project;
  const { render: render$ } = block.manifest.$$;
  const entry = useValue(render$);
  const pathOf = (own: string) => posixPath.join(block.manifestDir, own);

  // The file is written before the manifest names it, so the field never points to a script that
  // isn't there yet. The name is taken from the path that freePath gave, since that may differ
  // from render.js if this is taken.
  async function create(): Promise<void> {
    const path = files.freePath(pathOf("render.js"));
    files.write(path, newView);
    render$.set(posixPath.basename(path));
    await services.ide.openResource(path);
  }

  // Once confirmed, the field is cleared in any case, but the file goes only if it lies in the
  // block's own folder. With the folder tasks/a, the entry ../shared/view.js leads to
  // tasks/shared/view.js, which stays, as other blocks may use it.
  function remove(own: string): Promise<void> {
    const title = words("nodeActions.delete");
    return confirmAction({ title, object: own, action: title, danger: true }, () => {
      render$.set(undefined);
      if (isPathInside(pathOf(own), block.manifestDir)) files.remove(pathOf(own));
    });
  }

  return (
    <SettingsRow
      isLast
      label={words("blockEditor.render")}
      field="render"
      value={
        entry ? (
          <DesignerButton
            title={entry}
            onClick={() => void run(() => services.ide.openResource(pathOf(entry)))}
          >
            {posixPath.basename(entry)}
          </DesignerButton>
        ) : (
          <DesignerButton variant="outline" disabled={isBusy} onClick={() => void run(create)}>
            {words("create")}
          </DesignerButton>
        )
      }
      {...(entry && {
        actions: [
          {
            title: words("nodeActions.delete"),
            icon: "i-codicon:trash",
            onClick: () => void run(() => remove(entry)),
          },
        ],
      })}
    />
  );
}
