import { generateUuid } from "#/base/uuid";
import { RequestError } from "./request-error";

interface CreationSteps<Made> {
  readonly create: (id: string) => Promise<Made>;
  readonly find: (id: string) => Promise<Made>;
}

/**
 * The service may have made what it didn't answer for. Whoever asks for the same once more gets that, under the id that it had,
 * and not a second one.
 */
export class UnansweredCreations {
  /** The ids by what was asked for. */
  readonly #ids = new Map<string, string>();

  async make<Made>(
    wish: object,
    { create, find }: CreationSteps<Made>,
    newId = generateUuid(),
  ): Promise<Made> {
    const key = JSON.stringify(wish);
    const former = this.#ids.get(key);
    const id = former ?? newId;
    this.#ids.delete(key);
    try {
      if (former === undefined) return await create(id);
      return await find(id).catch((error: unknown) => {
        if (error instanceof RequestError && !error.mayPass) return create(id);
        throw error;
      });
    } catch (error) {
      this.#ids.set(key, id);
      throw error;
    }
  }

  /** These have been listed. Whoever asks for the like now wants another one. */
  forget(ids: Iterable<string>): void {
    const listed = new Set(ids);
    for (const [key, id] of this.#ids) if (listed.has(id)) this.#ids.delete(key);
  }
}
