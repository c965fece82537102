import type { Readable } from "#/base/cell";
import type { PagedListState } from "#/base/paged-list";
import type { ReactiveMap } from "#/base/reactive-map";
import type { SaveResult } from "#/contracts/host/save-to";
import type { FileEntry } from "../data/file-entry";
import type { Driver } from "../disks/driver";

/** Whose name is being written: that of a file, or of a folder that is about to be made. */
export interface EditorMode {
  readonly mode: "rename" | "createDirectory";
  readonly file: FileEntry;
}

/** Where the files of a store lie on several disks. */
export interface ExplorerDisks {
  readonly drivers$: Readable<readonly Driver[]>;
  /** The one that is shown. */
  readonly currentDriver$: Readable<Driver | undefined>;
  enterDriver(driver: Driver): Promise<void>;
}

/** What the explorer needs of a store of files. What is optional is offered only where the store has it. */
export interface ExplorerStore {
  readonly $: {
    /** What lies in the folder that is shown. */
    readonly files$: Readable<readonly FileEntry[]>;
    readonly currentPath$: Readable<string>;
    readonly listing$: Readable<PagedListState>;
    readonly editorMode$: Readable<EditorMode | undefined>;
  };
  readonly disks?: ExplorerDisks;
  /** By their paths, in the order in which they were chosen. */
  readonly selectedFileMap: ReactiveMap<string, FileEntry>;

  enterDirectory(path: string): Promise<void>;
  refreshDirectory(): Promise<void>;
  fetchMoreFiles(): Promise<void>;

  startRename(): void;
  /** Shows a folder that isn't there yet, and proposes a name. */
  startNewDirectory(name: string): void;
  stopEditing(): void;
  renameSelectedFile(name: string): Promise<void>;
  createDirectory(name: string): Promise<void>;

  deleteSelectedFiles(): Promise<void>;
  /** Leaves folders out. Answers how the last file was saved. */
  downloadSelectedFiles?(): Promise<SaveResult>;
  /** Brings what is chosen into a folder. */
  move?(folder: string): Promise<void>;
  /** Lets the user choose that folder. */
  openMoveModal?(): void;
  /** Shows what is chosen in the system's file manager. */
  revealSelectedFileInFinder?(): Promise<void>;
  uploadFiles?(files: Iterable<File>): void;
  uploadFolder?(files: Iterable<File>): void;
  /** Must be called while the drop is being told. */
  onDropFilesAndFolders?(dropped: DataTransfer): Promise<void>;
}
