/*
 * Holds the state of one explorer view and carries out its actions on the storage. The shown files
 * are derived from the folder's listing, the moves under way and the entry being edited, so an
 * action changes those sources and not the list. Actions take the selection when they start, do
 * their work, then correct listing and selection by what the storage answered; after a failure of
 * a change they read the folder again. Finished uploads and moves reach the view through events of
 * managers that it shares with other views.
 */
import { batch, cell, derive } from "#/base/cell";
import { EventEmitter } from "#/base/event-emitter";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { ReactiveMap } from "#/base/reactive-map";
import type { SaveResult } from "#/contracts/host/save-to";
import { saveToService } from "#/pages/client/save-to/page-save-to";
import type { EditorMode, ExplorerStore } from "../explorer/explorer-store";
import { deleteEntries, refusalToDelete } from "./change-entries";
import { collectFolderInputFiles, type FolderFile, walkDataTransferItems } from "./dropped-files";
import type { EntryMoves } from "./entry-moves";
import { checkEntryName, EntryNameError } from "./entry-name";
import { type FileEntry, fileEntry, folderEntry, folderOf, folderPath, isFolder, nameOf } from "./file-entry";
import { type FavoriteFileResult, FileLinks } from "./file-links";
import { FolderListing } from "./folder-listing";
import type { ObjectStorage, StoredObject } from "./object-storage";
import { showMoves } from "./show-moves";
import { TextFiles } from "./text-files";
import type { UploadManager } from "./upload-manager";

interface CloudStorageOptions {
  readonly storage: ObjectStorage;
  /** Uploads belong to the user, and go on when nobody looks. */
  readonly uploadManager: UploadManager;
  readonly moves: EntryMoves;
  readonly initialPath?: string;
  readonly saveFile?: (link: string, name: string) => Promise<SaveResult>;
}

/** One view of the user's cloud files: a folder, what is chosen in it, and all that can be done with it. */
export class CloudStorageStore implements ExplorerStore, Disposable {
  readonly $: ExplorerStore["$"];
  /**
   * Chosen entries by their key. Keys that leave the list or start to move are taken out.
   */
  readonly selectedFileMap = new ReactiveMap<string, FileEntry>();
  readonly uploadManager: UploadManager;
  /** "quotaExceeded": there is no room for what was to be uploaded. */
  readonly events = new EventEmitter<{ quotaExceeded: void }>();

  readonly #storage: ObjectStorage;
  readonly #moves: EntryMoves;
  readonly #listing: FolderListing;
  readonly #links: FileLinks;
  readonly #texts: TextFiles;
  readonly #saveFile: NonNullable<CloudStorageOptions["saveFile"]>;
  readonly #currentPath$ = cell("/");
  readonly #editorMode$ = cell<EditorMode | undefined>(undefined);
  readonly #bag = new DisposableBag();

  constructor(options: CloudStorageOptions) {
    const { storage, uploadManager, moves, initialPath = "/", saveFile = saveLink } = options;
    this.#storage = storage;
    this.#moves = moves;
    this.uploadManager = uploadManager;
    this.#saveFile = saveFile;
    this.#links = new FileLinks(storage);
    // Texts get their names through the upload manager's `names`, not through a register of their
    // own.
    this.#texts = new TextFiles(storage, uploadManager.names);
    // The bag holds what belongs to this view, its subscriptions included. Storage, uploads and
    // moves stay out of it, because they outlive the view.
    this.#listing = this.#bag.add(new FolderListing(storage, moves));
    this.#bag.add(this.events);
    this.#bag.add(this.selectedFileMap);
    this.#bag.add(uploadManager.events.on("complete", (object) => this.#showStored(object)));
    this.#bag.add(
      moves.events.on("followed", (steps) => {
        // The former places go at once; the reload then finds the new ones.
        this.#forget(steps.map(({ from }) => from));
        void this.refreshDirectory();
      }),
    );
    // An entry on its way can't be chosen, so no other action takes it by its old key. `#bring`
    // chooses it again if the move fails.
    this.#bag.add(moves.moving$.subscribe((moving) => this.selectedFileMap.change([], moving.keys())));
    const files$ = derive(() => {
      const edited = this.#editorMode$.value;
      const files = showMoves([...this.#listing.entries.values()], moves.moving$.value, edited?.file.key);
      // A folder being named stands first and exists only in the editor state until
      // `createDirectory` stores it.
      return edited?.mode === "createDirectory" ? [edited.file, ...files] : files;
    });
    this.$ = {
      files$,
      currentPath$: this.#currentPath$,
      listing$: this.#listing.state$,
      editorMode$: this.#editorMode$,
    };
    // Not awaited: the view can be drawn at once and follows the loading through `listing$`.
    void this.enterDirectory(initialPath);
  }

  async enterDirectory(folder: string): Promise<void> {
    const path = folderPath(folder);
    // Path, editor and selection change together, so that no watcher sees the new folder with the
    // old folder's selection.
    batch(() => {
      this.#currentPath$.set(path);
      this.#editorMode$.set(undefined);
      this.selectedFileMap.clear();
    });
    await this.#listing.open(path);
  }

  async refreshDirectory(): Promise<void> {
    await this.#listing.reload();
    const state = this.#listing.state$.peek();
    // With pages still to load, a missing key may be on one of them, so the selection is left as
    // it is. The same holds when the listing isn't ready.
    if (state.kind !== "ready" || state.hasMore) return;
    // What is gone can't be chosen any more.
    const there = new Set(this.$.files$.peek().map(({ key }) => key));
    this.selectedFileMap.change(
      [],
      [...this.selectedFileMap.keys()].filter((key) => !there.has(key)),
    );
  }

  fetchMoreFiles(): Promise<void> {
    return this.#listing.loadMore();
  }

  startRename(): void {
    const [file] = this.#selected();
    if (file) this.#editorMode$.set({ mode: "rename", file });
  }

  startNewDirectory(name: string): void {
    const taken = new Set([...this.#listing.entries.values()].map(({ fileName }) => fileName));
    let free = name;
    // With "New" and "New (1)" in the list, the result is "New (2)". Only loaded entries are
    // looked at.
    for (let count = 1; taken.has(free); count++) free = `${name} (${count})`;
    const file = { ...folderEntry(`${this.#currentPath$.peek()}${free}/`), isNewlyCreated: true };
    batch(() => {
      this.selectedFileMap.replace([[file.key, file]]);
      this.#editorMode$.set({ mode: "createDirectory", file });
    });
  }

  stopEditing(): void {
    const edited = this.#editorMode$.peek();
    // The folder being named was chosen too, and is gone with the editor.
    if (edited?.mode === "createDirectory") this.selectedFileMap.clear();
    this.#editorMode$.set(undefined);
  }

  async renameSelectedFile(name: string): Promise<void> {
    // Whoever clicks elsewhere while writing still means this one.
    const edited = this.#editorMode$.peek();
    const entry = edited?.file ?? this.#selected()[0];
    // Without an entry or with an unchanged name, the editor closes and the storage isn't touched.
    if (!entry || name === entry.fileName) return this.stopEditing();
    checkEntryName(name);
    // For "/old/" and "next" this gives "/next", and `#bring` adds the closing slash of a folder.
    const [path] = await this.#bring([entry], () => folderOf(entry.key) + name);
    // The path may differ from the one asked for when the name was taken, so the shown name is
    // read from it.
    this.#replace(entry, { ...entry, key: path!, fileName: nameOf(path!) }, edited);
  }

  async createDirectory(name: string): Promise<void> {
    checkEntryName(name);
    const folder = folderEntry(`${this.#currentPath$.peek()}${name}/`);
    if (this.#listing.entries.peek(folder.key)) throw new EntryNameError("taken", name);
    // Remembered before the wait, so that `#replace` can tell whether the user is still in the
    // same edit.
    const edited = this.#editorMode$.peek();
    // An empty object whose key ends with "/" makes the folder exist without any file in it.
    await this.#storage.put(folder.key, new Blob([], { type: "application/x-directory" }));
    this.#replace(undefined, { ...folder, createAt: new Date() }, edited);
  }

  async deleteSelectedFiles(): Promise<void> {
    const entries = this.#selected();
    const kept = await this.#change(async () => {
      // Moves that concern these keys are settled first, so that the delete doesn't run against a
      // copy of the same files.
      await this.#moves.settle(entries.map(({ key }) => key));
      return deleteEntries(this.#storage, entries);
    });
    // A folder stays if anything below it was kept: "/c/2" keeps "/c/". A file needs the exact
    // path, or "/b.txt" would keep "/b".
    const isKept = (entry: FileEntry) =>
      kept.some((path) => (isFolder(entry) ? path.startsWith(entry.key) : path === entry.key));
    // What is gone leaves the list before the error is thrown, so a partial delete shows
    // correctly.
    this.#forget(entries.filter((entry) => !isKept(entry)).map(({ key }) => key));
    if (kept.length > 0) throw refusalToDelete(kept);
  }

  async move(folder: string): Promise<void> {
    const entries = this.#selected();
    // `folder` must end with "/", because the name is joined directly to it.
    const paths = await this.#bring(entries, ({ fileName }) => folder + fileName);
    this.#forget(entries.map(({ key }) => key));
    if (folder !== this.#currentPath$.peek()) return;
    // Whoever has opened the folder meanwhile sees them come.
    this.#listing.change(
      entries.map((entry, index) => ({ ...entry, key: paths[index]!, fileName: nameOf(paths[index]!) })),
    );
  }

  async downloadSelectedFiles(): Promise<SaveResult> {
    // This is also the answer when nothing, or only folders, is chosen.
    let result: SaveResult = { status: "canceled" };
    for (const entry of this.#selected()) {
      if (isFolder(entry)) continue;
      const link = await this.#storage.link(entry.key, { seconds: linkSeconds, saveAs: entry.fileName });
      result = await this.#saveFile(link, entry.fileName);
      // One refusal ends the whole row of downloads; otherwise the answer is that of the last
      // file.
      if (result.status === "canceled") break;
    }
    return result;
  }

  uploadFiles(files: Iterable<File>): void {
    this.#upload([...files].map((file) => ({ file, relativePath: file.name })));
  }

  uploadFolder(files: Iterable<File>): void {
    this.#upload(collectFolderInputFiles(files));
  }

  async onDropFilesAndFolders(dropped: DataTransfer): Promise<void> {
    // Read before the walk through the dropped folders, which takes time: the files belong where
    // they were dropped, even if the user goes elsewhere.
    const folder = this.#currentPath$.peek();
    this.#upload(await walkDataTransferItems(dropped), folder);
  }

  /** Answers whether there was room for it. */
  async createTextFile(name: string, content: string, folder = this.#currentPath$.peek()): Promise<boolean> {
    if (!this.#hasRoom()) return false;
    this.#showStored(await this.#texts.create(folderPath(folder), name, content));
    return true;
  }

  /** Answers the path that the text has now. */
  async updateTextFile(path: string, name: string, content: string): Promise<string> {
    const written = await this.#change(() => this.#texts.update(path, name, content));
    // After a new name the text has left its old path, which must go from list and selection.
    if (written.path !== path) this.#forget([path]);
    this.#showStored(written);
    return written.path;
  }

  getDownloadUrl(path: string, expires = linkSeconds): Promise<string> {
    return this.#storage.link(path, { seconds: expires });
  }

  /** A link for each chosen file, and for each one directly in a chosen folder. */
  getSelectedFilesUrls(): Promise<string[]> {
    return this.#links.linksOf(this.#selected());
  }

  getSelectedFavoriteFileResults(): Promise<FavoriteFileResult[]> {
    return this.#links.favoritesOf(this.#selected());
  }

  getTextPreview(path: string, maxBytes?: number): Promise<{ content: string; truncated: boolean }> {
    return this.#links.textOf(path, maxBytes);
  }

  getPreviewUrl(path: string, expires = linkSeconds, process?: string): Promise<string> {
    return this.#storage.previewLink(path, expires, process);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #selected(): FileEntry[] {
    // A copy, so that an action keeps its entries when the selection changes during a wait.
    return [...this.selectedFileMap.values()];
  }

  /** Answers where they are then. */
  async #bring(
    entries: readonly FileEntry[],
    pathOf: (entry: FileEntry) => string,
  ): Promise<readonly string[]> {
    const steps = entries.map((entry) => {
      return { from: entry.key, to: pathOf(entry) + (isFolder(entry) ? "/" : "") };
    });
    try {
      return await this.#change(() => this.#moves.bring(steps));
    } catch (error) {
      // The failed entries are chosen again only if their folder is still open and nothing else
      // was chosen meanwhile.
      const isHere = entries.every(({ key }) => folderOf(key) === this.#currentPath$.peek());
      if (isHere && this.selectedFileMap.size === 0) {
        this.selectedFileMap.replace(entries.map((entry) => [entry.key, entry]));
      }
      throw error;
    }
  }

  /** After a failure only the storage knows what is there: a part may have been done, or another window was faster. */
  async #change<T>(work: () => Promise<T>): Promise<T> {
    try {
      return await work();
    } catch (error) {
      // Not awaited, so the caller hears of the failure at once and the list catches up later.
      void this.refreshDirectory();
      throw error;
    }
  }

  #upload(files: readonly FolderFile[], folder = this.#currentPath$.peek()): void {
    // The count is tested first, so an empty choice doesn't announce a full storage.
    if (files.length > 0 && this.#hasRoom()) this.uploadManager.add(files, folder);
  }

  #hasRoom(): boolean {
    if (this.#storage.isFull) this.events.emit("quotaExceeded");
    return !this.#storage.isFull;
  }

  /** In the shown folder it is a file, or the folder that leads to it. */
  #showStored(object: StoredObject): void {
    const folder = this.#currentPath$.peek();
    if (!object.path.startsWith(folder)) return;
    // In "/tea/", the object "/tea/in/x.txt" has its next slash at index 7, so the entry is the
    // folder "/tea/in/". Without a further slash it is the file itself.
    const end = object.path.indexOf("/", folder.length);
    const entry = end < 0 ? fileEntry(object) : folderEntry(object.path.slice(0, end + 1));
    // A folder that is already listed keeps its entry; a file is put in anew, since its content
    // may have changed.
    if (end < 0 || !this.#listing.entries.peek(entry.key)) this.#listing.change([entry]);
  }

  /** The new one takes the place of the former, and is chosen. */
  #replace(former: FileEntry | undefined, next: FileEntry, edited: EditorMode | undefined): void {
    // Meanwhile the user may have gone elsewhere, or have chosen others, which may be about to be deleted.
    if (folderOf(next.key) !== this.#currentPath$.peek()) return;
    const named = edited?.file ?? former;
    // True when there is a selection without the entry that was edited; then the selection stays
    // with what the user chose.
    const areOthersChosen = named && this.selectedFileMap.size > 0 && !this.selectedFileMap.peek(named.key);
    batch(() => {
      this.#listing.change([next], former ? [former.key] : []);
      if (!areOthersChosen) this.selectedFileMap.replace([[next.key, next]]);
      // Compared by identity: an edit begun during the wait is another object and stays open.
      if (this.#editorMode$.peek() === edited) this.#editorMode$.set(undefined);
    });
  }

  #forget(keys: readonly string[]): void {
    this.#listing.change([], keys);
    this.selectedFileMap.change([], keys);
  }
}

/**
 * Shared default for the links made here. It can stand below the class because the methods read it
 * only when they are called.
 */
const linkSeconds = 3600;

function saveLink(link: string, name: string): Promise<SaveResult> {
  return saveToService.save("media", link, name);
}
