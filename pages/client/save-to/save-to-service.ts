import type { Disposable, Dispose } from "#/base/lifetime";
import type { ServiceClient } from "#/channel/client-service";
import type { ConnectionClient } from "#/channel/connection-client";
import { type SaveProgress, type SaveRequest, type SaveTo, saveToServiceId } from "#/contracts/host/save-to";
import { copyImage } from "./copy-image";

/** Saves what a page shows: through the host in the desktop application, and elsewhere by the browser's own means. */
export interface SaveToService extends Pick<SaveTo, "save" | "copyMedia">, Disposable {
  /** Hears of the saves that were given an `operationId`. */
  onSaveProgress(listener: (progress: SaveProgress) => void): Dispose;
}

export class SaveToClient implements SaveToService {
  readonly #host: ServiceClient<SaveTo>;

  constructor(connection: ConnectionClient) {
    this.#host = connection.use(saveToServiceId);
  }

  save(...request: SaveRequest) {
    return this.#host.save(...request);
  }

  /** The system knows fewer kinds of images than the page, and the page may read fewer addresses than the host. */
  copyMedia(url: string): Promise<void> {
    return this.#host.copyMedia(url).catch(() => copyImage(url));
  }

  onSaveProgress(listener: (progress: SaveProgress) => void): Dispose {
    return this.#host.serverEvents.on("saveProgress", listener);
  }

  dispose(): void {
    this.#host.dispose();
  }
}
