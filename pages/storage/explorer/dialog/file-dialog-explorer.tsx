import { useEffect, useEffectEvent, useMemo, useState } from "react";
import { FileExplorer, type FileExplorerProps } from "../file-explorer";
import { type FileFilter, filterForFileName } from "./file-filter";
import { FileFilterSelect } from "./file-filter-select";
import { FileNameField } from "./file-name-field";

interface FileDialogExplorerProps extends Omit<FileExplorerProps, "extensions" | "onCommit"> {
  readonly filters?: readonly FileFilter[];
  /** The dialog saves a file, and asks for its name. */
  readonly showInputFileName?: boolean;
  readonly defaultInputFileName?: string;
  /** The user is done. What is chosen is the answer: a file that isn't there yet, too. */
  readonly returnToCommit?: () => void;
  readonly onDidFilterIndexChange?: (position: number) => void;
  readonly onDidFileNameChange?: (name: string) => void;
}

const noFilters: readonly FileFilter[] = [];

/** The explorer in a dialog that opens or saves a file. */
export function FileDialogExplorer({
  filters = noFilters,
  showInputFileName = false,
  defaultInputFileName = "",
  returnToCommit,
  onDidFilterIndexChange,
  onDidFileNameChange,
  ...explorer
}: FileDialogExplorerProps) {
  const [chosen, setChosen] = useState(() => filterForFileName(filters, defaultInputFileName));
  const extensions = useMemo(() => {
    // A file of any kind may be saved over.
    const offered = showInputFileName ? filters : filters.slice(chosen, chosen + 1);
    return filters.length > 0 ? offered.flatMap((filter) => filter.extensions) : undefined;
  }, [filters, showInputFileName, chosen]);
  const tell = useEffectEvent((position: number) => {
    if (filters.length > 0 && !showInputFileName) onDidFilterIndexChange?.(position);
  });
  useEffect(() => tell(chosen), [chosen]);
  return (
    <>
      <FileExplorer {...explorer} extensions={extensions} onCommit={returnToCommit} />
      {showInputFileName ? (
        <FileNameField
          store={explorer.store}
          filters={filters}
          firstName={defaultInputFileName}
          onChange={onDidFileNameChange}
          onCommit={returnToCommit}
        />
      ) : (
        filters.length > 0 && <FileFilterSelect filters={filters} chosen={chosen} onChoose={setChosen} />
      )}
    </>
  );
}
