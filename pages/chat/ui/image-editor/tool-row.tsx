/*
 * Shows the editing tools as buttons, and those beyond the first few in a menu when the row is
 * narrow. The measured width decides the split, so resizing the row moves tools between the two
 * places. The chosen tool belongs to the owner: both places only call `onChoose`.
 */
import { Button } from "#/pages/kit/button";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { editTools, type ImageEditTool } from "./edit-tools";
import { useElementSize } from "./use-element-size";
import styles from "./editor-toolbar.module.css";

interface ToolRowProps {
  /**
   * The order matters: in a narrow row the first three stay visible.
   */
  readonly tools: readonly ImageEditTool[];
  readonly chosen: ImageEditTool;
  readonly onChoose: (tool: ImageEditTool) => void;
}

/** From this width on there is room for all tools, in pixels. */
const wideRow = 520;

/** The tools to choose from: a few at hand, and the rest in a menu. */
export function ToolRow({ tools, chosen, onChoose }: ToolRowProps) {
  const t = useTranslate();
  // `row` is a ref callback that starts a ResizeObserver and returns the function that stops it.
  const [row, size] = useElementSize();
  // Until the first measurement `size` is undefined, and the row counts as narrow. With five
  // tools, 519 pixels give three buttons and two menu items, while 520 give five buttons and no
  // menu.
  const count = size && size.width >= wideRow ? tools.length : 3;
  const others = tools.slice(count);
  return (
    <div ref={row} className={styles.tools}>
      {tools.slice(0, count).map((tool) => (
        <Button
          key={tool}
          variant="quiet"
          small
          icon={editTools[tool].icon}
          aria-pressed={tool === chosen}
          onClick={() => onChoose(tool)}
        >
          {t(editTools[tool].label)}
        </Button>
      ))}
      {others.length > 0 && (
        <Menu>
          <MenuTrigger
            openOnHover
            delay={0}
            render={<Button variant="quiet" small icon="i-hugeicons:more-horizontal" />}
          >
            {t("chat.sender.more")}
          </MenuTrigger>
          <MenuContent>
            {others.map((tool) => (
              <MenuItem key={tool} onClick={() => onChoose(tool)}>
                <i className={editTools[tool].icon} aria-hidden />
                {t(editTools[tool].label)}
              </MenuItem>
            ))}
          </MenuContent>
        </Menu>
      )}
    </div>
  );
}
