import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { HandleListRow } from "#/pages/designer/handles/rows/handle-list-row";
import { useValue } from "#/pages/kit/use-value";
import type { SectionViewProps } from "./section-view";

/** What a node takes or gives. */
export function HandleSectionView({ section }: SectionViewProps) {
  const list = section as HandleSectionStore;
  return useValue(list.$.handles).map((row) =>
    typeof row === "string" ? (
      <div key={row}>{row}</div>
    ) : (
      <HandleListRow key={row.name} list={list} row={row} />
    ),
  );
}
