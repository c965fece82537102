/** What surrounds the designers of a project, and shows one of its files at a time. */
export interface IdeService {
  /** Shows the designer of a manifest, or the text of another file. */
  openResource(path: string): Promise<void>;
  /** Whoever looked at the old path goes on at the new one. */
  replaceWorkspaceEditorUri(oldPath: string, newPath: string): Promise<void>;
}
