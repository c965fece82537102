/*
 * Makes new subflow blocks, either blank or from an existing one, and answers where the manifest
 * lies. The package editor does the creating, while the workspace files serve only to check that a
 * source exists. Every other kind of block, and flows too, is refused with an error that rejects
 * the call.
 */
import { posixPath } from "#/base/posix-path";
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceEvents, ServiceId } from "#/channel/service-id";
import type { PackageEditor } from "../files/package-editor";
import type { WorkspaceFiles } from "../files/workspace-files";
import { notImplemented } from "./not-implemented";

export const templateServiceId: ServiceId<TemplateService> = "package-template";

interface NewBlock {
  readonly blockType: "task" | "subflow";
  readonly blockName: string;
}

interface TemplateEvents {
  BlockBuildSuccess: { readonly blockPath: string; readonly renderPath: string };
}

/** Makes new blocks. Those that make one answer the path of its manifest. */
interface TemplateService {
  readonly serverEvents: ServiceEvents<TemplateEvents>;
  createBlock(block: NewBlock): Promise<string>;
  createBlockByCopy(block: NewBlock & { readonly sourceBlockPath: string }): Promise<string>;
  createFlowByCopy(flow: object): Promise<string>;
  convertToSharedBlock(...args: readonly unknown[]): Promise<string>;
  convertFlowToSubflowBlock(
    flowName: string,
    ids: readonly [nodeIds?: readonly string[], commentIds?: readonly string[]],
  ): Promise<string>;
  createBlockRenderProject(blockName: string, blockPath: string): Promise<void>;
  createApplet(applet: object): Promise<string>;
}

export class WebPackageTemplateService extends ConnectionService<TemplateEvents> implements TemplateService {
  readonly convertToSharedBlock = notImplemented;
  readonly convertFlowToSubflowBlock = notImplemented;
  readonly createBlockRenderProject = notImplemented;
  readonly createApplet = notImplemented;

  readonly #editor: PackageEditor;
  readonly #files: WorkspaceFiles;

  constructor(editor: PackageEditor, files: WorkspaceFiles) {
    super(templateServiceId);
    this.#editor = editor;
    this.#files = files;
  }

  async createBlock({ blockType, blockName }: NewBlock): Promise<string> {
    // The name is checked before the type, so a task called "a b" fails for its name and a task
    // called "new" for being a task.
    this.#editor.checkName("subflow", blockName);
    if (blockType !== "subflow") throw onlySubflows();
    return (await this.#editor.createSubflow(blockName)).manifestPath;
  }

  async createBlockByCopy({
    blockName,
    blockType,
    sourceBlockPath,
  }: NewBlock & { readonly sourceBlockPath: string }): Promise<string> {
    if (blockType !== "subflow") throw onlySubflows();
    // Compared with undefined because an empty manifest is still a source; a check for falsy
    // values would refuse it.
    if (this.#files.read(sourceBlockPath) === undefined) {
      throw new Error(`Source block not found: ${sourceBlockPath}`);
    }
    // The path names the manifest, but the editor wants the folder around it:
    // subflows/brew/subflow.zv.yaml gives subflows/brew.
    const block = await this.#editor.createSubflowByCopy(blockName, posixPath.dirname(sourceBlockPath));
    return block.manifestPath;
  }

  async createFlowByCopy(): Promise<never> {
    throw onlySubflows();
  }
}

/**
 * Builds a fresh error for each refusal, so the stack shows which method threw. Being a const
 * below the class, it can be used by methods, which run after the module has loaded, but not by
 * static initialisers.
 */
const onlySubflows = () => new Error("Only subflow blocks are supported in web environment.");
