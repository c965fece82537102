/*
 * Gives clients of the connection the workspace's stored items and lets them change these. The
 * storage itself is owned elsewhere and only passed in, so changes made through this service are
 * seen by its other users.
 */
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceId } from "#/channel/service-id";
import type { WorkspaceStorageService } from "../files/workspace-storage";

export const storageServiceId: ServiceId<StorageService> = "zv/service-workspace-storage";

interface StorageUpdate {
  readonly insert: Readonly<Record<string, unknown>>;
  readonly delete: readonly string[];
}

interface StorageService {
  getItems(): Promise<Readonly<Record<string, unknown>>>;
  updateItems(update: StorageUpdate): Promise<void>;
}

export class WebWorkspaceStorageService extends ConnectionService implements StorageService {
  readonly #storage: WorkspaceStorageService;

  constructor(storage: WorkspaceStorageService) {
    super(storageServiceId);
    this.#storage = storage;
  }

  async getItems(): Promise<Readonly<Record<string, unknown>>> {
    // A new plain object on each call, so keys added to it or dropped from it don't touch the
    // storage.
    return Object.fromEntries(this.#storage.items.$.peek());
  }

  /**
   * The word delete may name a property but not a variable, hence the renaming.
   */
  async updateItems({ insert, delete: leaving }: StorageUpdate): Promise<void> {
    this.#storage.change(Object.entries(insert), leaving);
  }
}
