/*
 * Lists the packages that a project depends on, each with its blocks to drag onto the canvas, and
 * lets people add and remove packages. Names and versions come from the project's manifest, while
 * titles, icons and blocks come from `depPackages`, which may not have a listed package yet.
 * Adding and removing only change the manifest's dependencies, and the list redraws from the cells
 * it reads.
 */
import { useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { nameOrder } from "#/base/name-order";
import { setDragData } from "#/pages/designer/canvas/drag-data";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { addDependencies } from "#/pages/flow/workspace/package-dependencies";
import type { PackageListItem } from "#/pages/flow/workspace/package-list-item";
import { confirmAction } from "#/pages/kit/confirmation";
import { Fold } from "#/pages/kit/fold";
import { IconButton } from "#/pages/kit/icon-button";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageIcon } from "#/pages/packages/package-icon";
import { PackagePicker } from "#/pages/packages/package-picker";
import { isLinuxRunnable } from "#/pages/packages/platform";
import type { OpenIde } from "./open-ide";
import { usersOfPackage } from "./package-users";
import { useStillPointer } from "./use-still-pointer";
import styles from "./dependencies.module.css";
import sectionStyles from "./side-section.module.css";

/** As many packages show their blocks from the start. */
const openedAtFirst = 20;

/** Who removes a package that many nodes use needn't read of all. */
const mostNamed = 10;

/**
 * The picker gets this as its test of which packages it accepts.
 */
const runsInCloud = ({ platform }: PackageListItem) => isLinuxRunnable(platform);

/** The packages whose blocks a project may use. */
export function Dependencies({ open }: { readonly open: OpenIde }) {
  const t = useTranslate();
  const { packageMeta } = open.project.workspace;
  const { dependencies } = packageMeta.manifest.$$;
  // `$` is read for what is shown, and the matching cell of `$$` above is the one that removal
  // writes to.
  const versions = useValue(packageMeta.manifest.$.dependencies);
  const packages = useValue(packageMeta.$.depPackages);
  const fetching = useValue(open.project.fetchingPackages$);
  const [isPicking, setIsPicking] = useState(false);
  const list = useStillPointer();
  const title = t("webIde.dependencies.title");
  // A manifest without dependencies gives an empty list. The order goes by the names in the
  // manifest, not by the titles shown.
  const names = Object.keys(versions ?? {}).toSorted(nameOrder());

  // Falls back to the manifest's name while the package isn't there or its display name is empty.
  // `peek` reads without subscribing, so a new display name alone doesn't redraw this list.
  const shownNameOf = (name: string) => packages.get(name)?.$.displayName.peek() || name;

  // Takes the name under which the manifest lists the package, and shows the display name only in
  // the question.
  function remove(name: string): void {
    const users = usersOfPackage(packageMeta, name);
    // With 12 users, the question names the first ten and ends with "…". With exactly ten, it
    // names them all.
    const nodes = users.length > mostNamed ? [...users.slice(0, mostNamed), "…"] : users;
    const question = {
      title: t("packagesPanel.removePackageTitle"),
      object: t("webIde.dependencies.removePackageContent", { name: shownNameOf(name) }),
      consequence: nodes.length > 0 && t("webIde.dependencies.usedByNodes", { nodes: nodes.join(", ") }),
      action: t("delete"),
      danger: true,
    };
    void confirmAction(question, () => {
      // The dependencies are read again once the user agrees, not when the question is put, so a
      // change made in between isn't overwritten. The other entries keep their order and their
      // values.
      const left = Object.entries(dependencies.peek() ?? {}).filter(([own]) => own !== name);
      // Removing the last package sets undefined rather than an empty object.
      dependencies.set(left.length > 0 ? Object.fromEntries(left) : undefined);
    });
  }

  // The package is written with the version of the picked item, and then the picker closes.
  function pick({ name, version }: PackageListItem): void {
    addDependencies(packageMeta, { [name]: version });
    setIsPicking(false);
  }

  return (
    <section ref={list} aria-label={title}>
      <header className={sectionStyles.head}>
        <h2>{title}</h2>
        <IconButton icon="i-hugeicons:add-01" label={t("add")} onClick={() => setIsPicking(true)} />
      </header>
      <InSteps
        items={names}
        lines={1.5}
        draw={(name, index) => (
          <PackageSection
            key={name}
            name={shownNameOf(name)}
            version={versions![name]!}
            found={packages.get(name)}
            isFetching={fetching.includes(name)}
            isOpenAtFirst={index < openedAtFirst}
            onRemove={() => remove(name)}
          />
        )}
      />
      {isPicking && (
        <PackagePicker
          title={title}
          accepts={runsInCloud}
          onPickPackage={pick}
          onClose={() => setIsPicking(false)}
        />
      )}
    </section>
  );
}

interface PackageSectionProps {
  /**
   * This is the name to show, not the manifest's key. `onRemove` already knows the key.
   */
  readonly name: string;
  readonly version: string;
  /** Absent until the registry has told of it. */
  readonly found: PackageMeta | undefined;
  /**
   * Independent of `found`: a known package keeps its blocks in view under a spinner, and an
   * unknown one shows placeholder rows. With neither, the fold has no content.
   */
  readonly isFetching: boolean;
  /**
   * True for indexes 0 to 19 of the sorted names.
   */
  readonly isOpenAtFirst: boolean;
  readonly onRemove: () => void;
}

function PackageSection(props: PackageSectionProps) {
  const { name, version, found, isFetching, isOpenAtFirst, onRemove } = props;
  const t = useTranslate();
  return (
    <Fold
      open={isOpenAtFirst}
      headClassName={styles.package}
      head={
        <>
          {found ? <PackageName found={found} /> : <span>{shownLine(name)}</span>}
          <small>{shownLine(version)}</small>
          {isFetching && <i className="i-hugeicons:loading-03 is-spinning" aria-hidden />}
        </>
      }
      action={
        <IconButton
          icon="i-hugeicons:delete-02"
          label={`${t("delete")} ${name}`}
          tooltip={false}
          onClick={onRemove}
        />
      }
    >
      {found ? <PackageBlocks found={found} /> : isFetching && <ComingBlocks />}
    </Fold>
  );
}

/**
 * A component of its own because its hooks need a package to read from, and hooks can't be called
 * conditionally in the section above.
 */
function PackageName({ found }: { readonly found: PackageMeta }) {
  const name = useValue(found.$.displayName);
  const icon = useValue(found.$.icon);
  const description = useValue(found.$.description);
  return (
    <>
      <PackageIcon src={icon} />
      <span title={shownLine(description ?? "")}>{shownLine(name ?? found.packageName)}</span>
    </>
  );
}

/** Most packages bring about as many. */
function ComingBlocks() {
  // The three rows are empty and hidden from assistive technology, as they only hold the space.
  return (
    <ul className={styles.blocks}>
      {[1, 2, 3].map((row) => (
        <li key={row} aria-hidden />
      ))}
    </ul>
  );
}

/** To be dragged onto the canvas. */
function PackageBlocks({ found }: { readonly found: PackageMeta }) {
  const tasks = useValue(found.taskBlocks.byName.$);
  const subflows = useValue(found.subflowBlocks.byName.$);
  // Task blocks come first, then subflow blocks, each group in the order of its map.
  return (
    <ul className={styles.blocks}>
      <InSteps
        items={[...tasks.values(), ...subflows.values()]}
        lines={1.5}
        draw={(block) => <PackageBlock key={block.wsId} block={block} />}
      />
    </ul>
  );
}

/**
 * The drag carries type "block" and the manifest path, the same form that the rows of the
 * project's own blocks use. A block without a title shows its manifest name.
 */
function PackageBlock({ block }: { readonly block: SharedBlockMeta }) {
  const title = useValue(block.$.title);
  const icon = useValue(block.$.icon);
  const description = useValue(block.$.description);
  return (
    <li
      draggable
      title={shownLine(description ?? "")}
      onDragStart={({ dataTransfer }) =>
        setDragData(dataTransfer, { type: "block", data: block.manifestPath })
      }
    >
      <PackageIcon src={icon} />
      <span>{shownLine(title ?? block.manifestName)}</span>
    </li>
  );
}
