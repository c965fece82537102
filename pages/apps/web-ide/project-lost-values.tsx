/*
 * Derives the lost values of an open project with readLostValue and passes them to the note of the
 * kit, whose closing clears them in the project.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { LostValuesNote } from "#/pages/kit/lost-values-note";
import { useLanguage } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import designerTexts from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";
import { readLostValue } from "./lost-value";

/** What was replaced in a project, until the user has no need of it. */
export function ProjectLostValues({ open }: { readonly open: OpenProject }) {
  const words = tableTranslate(designerTexts, useLanguage());
  const { project } = open;
  // Made again only for another project or other words. In between, the cell follows gaveWay$ by
  // itself.
  const lost$ = useMemo(
    () => derive(() => project.gaveWay$.value.flatMap((value) => readLostValue(value, open, words) ?? [])),
    [open, project, words],
  );
  const lost = useValue(lost$);
  // With nothing lost this is false, which React renders as nothing.
  return lost.length > 0 && <LostValuesNote lost={lost} onClose={() => project.forgetGaveWay()} />;
}
