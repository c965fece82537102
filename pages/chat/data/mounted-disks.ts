/*
 * Keeps a user's list of opened folders in persistent storage and tells the service of each
 * change. A change takes its turn, works out the whole new list, sends it with the fixed mount in
 * front, and stores it only after the service has accepted it. The mount points that others read
 * are derived from the stored list, so they follow without further calls.
 */
import { type Readable, type Writable, derive } from "#/base/cell";
import { createTurns } from "#/base/in-turn";
import { tryParseJson } from "#/base/json";
import type { Disposable } from "#/base/lifetime";
import { pageStorage } from "#/base/page-storage";
import { type TextStorage, persistedCell } from "#/base/persisted-cell";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import type { ContainerMountPoint } from "./transport/method-results";

type Disk = Pick<ContainerMountPoint, "hostPath" | "containerDirName">;
type Tell = (mountPoints: ContainerMountPoint[]) => Promise<void>;

const keyOf = (userId: string) => `zavik.disks.${userId}`;

/** The folders of this machine that its user has opened to the chat's tools. The service mounts them. */
export class MountedDisks implements Disposable {
  /**
   * Includes the fixed mount, which stands first.
   */
  readonly mountPoints$: Readable<readonly ContainerMountPoint[]>;

  readonly #fixed: ContainerMountPoint;
  /**
   * Only what the user has added; the fixed mount is never stored.
   */
  readonly #disks$: Writable<readonly Disk[]>;
  readonly #tell: Tell;
  readonly #inTurn = createTurns();

  /** `fixed` is always mounted. */
  constructor(userId: string, fixed: ContainerMountPoint, tell: Tell, storage?: TextStorage) {
    this.#fixed = fixed;
    this.#tell = tell;
    this.#disks$ = persistedCell({
      key: keyOf(userId),
      read: readDisks,
      // An empty list gives undefined instead of the text "[]".
      write: (disks) => (disks.length > 0 ? JSON.stringify(disks) : undefined),
      ...(storage && { storage }),
    });
    this.mountPoints$ = derive(() => this.#mountPointsOf(this.#disks$.value));
  }

  /**
   * A disk is known by its containerDirName: mounting another hostPath under a name in use
   * replaces the earlier folder.
   */
  mount({ hostPath, containerDirName }: Disk): Promise<void> {
    return this.#change(containerDirName, [{ hostPath, containerDirName }]);
  }

  remove({ containerDirName }: Disk): Promise<void> {
    return this.#change(containerDirName, []);
  }

  dispose(): void {
    this.#disks$.dispose();
  }

  /** What the service refuses doesn't count as done. Until it has answered, the next change waits. */
  #change(name: string, replacement: readonly Disk[]): Promise<void> {
    return this.#inTurn(async () => {
      // Read inside the turn, not when the change was asked for, so that it includes what earlier
      // changes have set.
      const others = this.#disks$.peek().filter(({ containerDirName }) => containerDirName !== name);
      const disks = [...others, ...replacement];
      // If this rejects, the list stays as it was and the caller gets the error.
      await this.#tell(this.#mountPointsOf(disks));
      this.#disks$.set(disks);
    });
  }

  #mountPointsOf(disks: readonly Disk[]): ContainerMountPoint[] {
    // The path inside follows from the name, so it isn't stored: "photos" becomes
    // "/zavik-driver/photos".
    const mounted = disks.map((disk) => ({
      ...disk,
      containerPath: `/zavik-driver/${disk.containerDirName}`,
    }));
    return [this.#fixed, ...mounted];
  }
}

export function forgetDisks(userId: string): void {
  pageStorage("localStorage")?.removeItem(keyOf(userId));
}

/**
 * Stored entries that lack a path or a name are dropped one by one; the others are kept.
 */
function readDisks(stored: string | null): Disk[] {
  return listOf(tryParseJson(stored ?? "")).flatMap((each) => {
    const { hostPath, containerDirName } = fieldsOf(each);
    const [path, name] = [textOf(hostPath), textOf(containerDirName)];
    return path && name ? { hostPath: path, containerDirName: name } : [];
  });
}
