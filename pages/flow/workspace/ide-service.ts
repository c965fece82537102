import type { Readable } from "#/base/cell";
import type { Dispose } from "#/base/lifetime";

interface OpenOptions {
  /** Beside the resource that is open, not in its place. */
  readonly sideBySide?: boolean;
}

interface StringEditorOptions {
  readonly value?: string;
  readonly language?: string;
  readonly readOnly?: boolean;
  /** Hears what the user types. */
  readonly onInput?: (text: string) => void;
}

interface StringEditor {
  /** Shows another text, without telling `onInput`. */
  setValue(text: string): void;
  focus(): void;
  dispose(): void;
}

/** Panels beside the designer that it can open. */
type IdePanel = "secrets" | "blockDocumentation";

/** What surrounds the designers: it shows resources, texts and questions, and knows what the user looks at. */
export interface IdeService {
  readonly $: {
    /** The path of the manifest that is shown. */
    readonly focusedResource: Readable<string | undefined>;
    readonly fullscreen: Readable<boolean>;
  };
  /** Shows a manifest, or another file of the project. */
  openResource(path: string, options?: OpenOptions): Promise<void>;
  /** An editor of the old path goes on under the new one. */
  replaceWorkspaceEditorUri(oldPath: string, newPath: string): Promise<void>;
  /** Closes what shows a manifest that has been deleted. */
  closeResource(path: string): void;
  openExternal(url: string): void;
  openPanel(panel: IdePanel): void;
  toggleFullscreen(): void;
  /** Shows a text in an element, with colours for its language. The path names the file that it comes from, if any. */
  createStringEditor(element: HTMLElement, path: string, options?: StringEditorOptions): StringEditor;
  /** Asks before something that can't be undone. */
  confirm(question: { readonly title: string; readonly content?: string }): Promise<boolean>;
  notify(kind: "info" | "warning" | "error", message: string): void;
  /** Hears the newest texts of files that were changed outside the designers. */
  onResourceSaved(listener: (path: string, text: string) => void): Dispose;
}
