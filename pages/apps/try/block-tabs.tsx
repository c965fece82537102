/*
 * Lets the user choose one block of a package and shows the run panel of that block. The choice
 * isn't kept here: `blockName` and `taskId` come in as props, and a new choice goes out through
 * `onShowBlock`. The blocks are first reduced to one for each name, then the named one is looked
 * up, and the result is shown under tabs or, in a big package, under a search field.
 */
import clsx from "clsx";
import { firstByKey } from "#/base/first-by-key";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { RegistryPackageInfo } from "#/pages/flow/workspace/registry/package-info-cache";
import { EmptyState } from "#/pages/kit/empty-state";
import { SearchSelect } from "#/pages/kit/fields/search-select";
import { Tabs } from "#/pages/kit/tabs";
import { useTranslate } from "#/pages/kit/use-translate";
import { PackageIcon } from "#/pages/packages/package-icon";
import { CloudTaskView } from "../task-result/cloud-task-view";
import { BlockRunPanel } from "./block-run-panel";
import type { ShownBlock } from "./package-view";
import styles from "./try-page.module.css";

/** Nobody finds a block among more. */
const mostTabs = 100;

interface BlockTabsProps extends ShownBlock {
  readonly info: RegistryPackageInfo;
}

/** The blocks of a package, of which one is open. */
export function BlockTabs({ info, blockName, taskId, onShowBlock }: BlockTabsProps) {
  const t = useTranslate();
  // A task and a subflow may share a name, by which one asks for the first.
  const blocks = [...firstByKey(info.blocks, ({ blockName: name }) => name).values()];
  // Stays undefined for an unknown name, so the fallback to the first block has to wait until
  // after the check below. An unknown name with a task id shows that task alone; without one it
  // opens the first block.
  const named = blocks.find((each) => each.blockName === blockName);
  // An earlier version may have run a block that this one doesn't have.
  if (taskId && blockName && !named) {
    return (
      <div className={styles.blocks}>
        <CloudTaskView key={taskId} taskId={taskId} onBack={() => onShowBlock("")} />
      </div>
    );
  }
  const block = named ?? blocks[0];
  if (!block) return <EmptyState title={t("packageStore.noBlocksInPackage")} />;
  // The name is taken from the block on show and not from the prop, which may be empty or unknown.
  // A task started here is thus reported together with the block that it runs.
  const panel = (
    <BlockRunPanel block={block} taskId={taskId} onShowTask={(next) => onShowBlock(block.blockName, next)} />
  );
  const label = t("publishStore.sharedBlocks");
  // 100 blocks still get tabs, 101 get the search field. Either way a choice passes on a name
  // without a task id.
  if (blocks.length > mostTabs) {
    return (
      <div className={clsx(styles.blocks, styles.manyBlocks)}>
        <SearchSelect
          aria-label={label}
          value={block.blockName}
          options={blocks.map(({ blockName: value, title }) => ({ value, label: title || shownLine(value) }))}
          onChange={(next) => onShowBlock(next)}
        />
        {panel}
      </div>
    );
  }
  return (
    <Tabs
      className={styles.blocks}
      label={label}
      value={block.blockName}
      tabs={blocks.map(({ blockName: value, title, description, icon }) => ({
        value,
        label: title || shownLine(value),
        icon: <PackageIcon src={icon || info.icon} />,
        title: description && shownLine(description),
      }))}
      onChange={(next) => onShowBlock(next)}
    >
      {panel}
    </Tabs>
  );
}
