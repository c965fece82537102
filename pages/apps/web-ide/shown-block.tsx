/*
 * Shows the name of the manifest in focus, with a button that opens the one people came from. A
 * derived cell reads both names and the path back from the open project, so the line follows the
 * focus without being told.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import { shallowEqual } from "#/base/equality";
import { Badge } from "#/pages/kit/badge";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { titleOf } from "./blocks/listed-blocks";
import type { OpenIde } from "./open-ide";
import { wayBackFrom } from "./way-back";
import styles from "./shown-block.module.css";

interface ShownBlockProps {
  readonly open: OpenIde;
  /** Stands beside it already, and isn't said twice. */
  readonly projectName?: string;
  /** Somebody else has made it while people looked at the project. */
  readonly isNew?: boolean;
}

/** Tells what people are at, and leads back to what they have come from. */
export function ShownBlock({ open, projectName, isNew = false }: ShownBlockProps) {
  const t = useTranslate();
  // readNames makes a new object each time, so shallowEqual compares its three fields instead; the
  // same names again count as no change.
  const names$ = useMemo(() => derive(() => readNames(open), shallowEqual), [open]);
  const { name, formerName, formerPath } = useValue(names$);
  // A manifest called "Tea" in a project called "Tea" gets no heading, as the name stands beside
  // it already. Once there is a way back the heading is drawn all the same, or the button's name
  // would be the only one here.
  return (
    <div className={styles.shown}>
      {formerPath !== undefined && (
        <Button
          small
          variant="quiet"
          icon="i-hugeicons:arrow-left-01"
          className={styles.back}
          aria-label={`${t("back")}: ${formerName}`}
          onClick={() => void open.ide.openResource(formerPath)}
        >
          {formerName}
        </Button>
      )}
      {name !== undefined && (name !== projectName || formerPath !== undefined) && (
        <h2 className={styles.name} title={name}>
          {name}
        </h2>
      )}
      {isNew && <Badge variant="success">{t("webIde.newBlock")}</Badge>}
    </div>
  );
}

function readNames(open: OpenIde) {
  const shown = open.project.workspace.findManifest(open.ide.focusedResource$.value ?? "");
  const former = shown && wayBackFrom(shown, open);
  // All three are undefined when no manifest is found. The manifest's own name steps in only for a
  // title that is null or undefined.
  return {
    name: shown && (titleOf(shown) ?? shown.manifestName),
    formerName: former && (titleOf(former) ?? former.manifestName),
    formerPath: former?.manifestPath,
  };
}
