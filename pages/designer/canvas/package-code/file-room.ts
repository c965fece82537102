import { deriveWritable, type Writable } from "#/base/cell";
import { oncePerObject } from "#/base/once-per-object";
import { anythingOf, type Reader } from "#/base/read-fields";
import { DesignerStore } from "#/pages/designer/core/designer-store";
import type { FlowLikeManifest, ManifestOf } from "#/pages/flow/model/manifest/manifest";
import { tokensIn } from "#/pages/flow/model/yaml/check-room";
import type { AnyDesigner } from "../designer-context";

/** People go on working in a file that code has filled: with some hundred steps. */
const keptForPeople = 20_000;

/**
 * What the code of packages may still write into a file, which can't be opened again when it says too much. Counts the whole
 * file only when a value grows for the first time after somebody else has edited it.
 */
export class FileRoom {
  readonly #file: FlowLikeManifest | ManifestOf<"task">;
  /** Nothing where it has to be counted. */
  #left: number | undefined;

  constructor(file: FlowLikeManifest | ManifestOf<"task">) {
    this.#file = file;
    // Ends with the file, like this room.
    file.onDidEdit(() => (this.#left = undefined));
  }

  /** A cell as code may write it: what can't be read there, or the file has no room for, isn't taken. */
  guard<T>(cell$: Writable<T>, read: Reader<unknown> = anythingOf): Writable<T> {
    return deriveWritable(
      () => cell$.value,
      (next) => {
        if (next !== undefined && read(next) === undefined) return;
        const before = tokensIn(cell$.peek());
        const growth = tokensIn(next) - before;
        if (growth > 0 && growth > (this.#left ??= this.#file.room - keptForPeople)) {
          console.warn("[PackageCode] a package wanted to write more than its file can hold");
          return;
        }
        const left = this.#left;
        cell$.set(next);
        if (left !== undefined) this.#left = left - (tokensIn(cell$.peek()) - before);
      },
    );
  }
}

const roomOf = oncePerObject((file: FlowLikeManifest | ManifestOf<"task">) => new FileRoom(file));

/** The one of the file that a canvas shows: all code there writes into it. */
export function fileRoomOf(designer: AnyDesigner): FileRoom {
  const { manifest } = designer instanceof DesignerStore ? designer.flow : designer.block;
  return roomOf(manifest);
}
