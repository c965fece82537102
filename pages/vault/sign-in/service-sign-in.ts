import { cell, type Readable } from "#/base/cell";
import { every } from "#/base/every";
import { type Disposable, DisposableBag, type Dispose } from "#/base/lifetime";
import type { SignInRequest } from "#/contracts/vault";
import type { Vaultlet } from "#/pages/client/records/vault";
import { vaultService } from "../vault-service";
import type { VaultStore } from "../vault-store";

export type CredentialAuthStatus =
  | { readonly kind: "idle" }
  /** The user signs in, on a page of the other service. */
  | { readonly kind: "running" }
  | { readonly kind: "succeeded"; readonly credentialId: string }
  | { readonly kind: "failed"; readonly error: unknown };

/** Opens the other service's page, and answers how to tell whether it has been closed, if that can be known. */
export type OpenSignInPage = (url: string) => Promise<(() => boolean) | undefined>;

const lookEveryMs = 1000;
/** Where nobody can tell when the user is done. */
const refreshEveryMs = 3000;

/**
 * A sign-in with another service. It ends in another window, or in another program, and nobody tells this page: it has
 * succeeded once the vault holds a new credential of that name.
 */
export class ServiceSignIn implements Disposable {
  readonly $: { readonly status$: Readable<CredentialAuthStatus> };

  readonly #status$ = cell<CredentialAuthStatus>({ kind: "idle" });
  readonly #vault: VaultStore;
  readonly #openPage: OpenSignInPage;
  readonly #service: Pick<typeof vaultService, "beginSignIn">;
  #attempt: DisposableBag | undefined;

  constructor(
    vault: VaultStore,
    openPage: OpenSignInPage,
    service: Pick<typeof vaultService, "beginSignIn"> = vaultService,
  ) {
    this.#vault = vault;
    this.#openPage = openPage;
    this.#service = service;
    this.$ = { status$: this.#status$ };
  }

  /** An id names the credential to renew. */
  async start(request: SignInRequest, id?: string): Promise<void> {
    this.cancel();
    const attempt = (this.#attempt = new DisposableBag());
    const end = (status: CredentialAuthStatus) => {
      if (attempt.disposed) return;
      attempt.dispose();
      this.#status$.set(status);
    };
    this.#status$.set({ kind: "running" });

    const { vaultItems$ } = this.#vault.$;
    const known = new Map(vaultItems$.peek().map((item) => [item.id, item.updatedAt]));
    const isNew = (item: Vaultlet) =>
      item.kind === "credential" && item.name === request.name && known.get(item.id) !== item.updatedAt;
    attempt.add(
      vaultItems$.subscribe((items) => {
        const credential = items.find(isNew);
        if (credential) end({ kind: "succeeded", credentialId: credential.id });
      }),
    );

    try {
      const url = await this.#service.beginSignIn(request, id);
      if (attempt.disposed) return;
      const isClosed = await this.#openPage(url);
      attempt.add(this.#follow(isClosed, end));
    } catch (error) {
      end({ kind: "failed", error });
    }
  }

  /** Waits no longer. What the user still does on the other service's page counts nevertheless. */
  cancel(): void {
    this.#attempt?.dispose();
    this.#status$.set({ kind: "idle" });
  }

  dispose(): void {
    this.#attempt?.dispose();
    this.#status$.dispose();
  }

  /** Looks for the end of a sign-in, whose credential the vault then holds. */
  #follow(isClosed: (() => boolean) | undefined, end: (status: CredentialAuthStatus) => void): Dispose {
    if (!isClosed) {
      return every(refreshEveryMs, () => {
        // A list that takes longer would be out of date whenever it came, and asked for again and again.
        if (!this.#vault.$.state$.peek().kind.startsWith("loading")) void this.#vault.refresh();
      });
    }
    const stop = every(lookEveryMs, () => {
      if (!isClosed()) return;
      stop();
      void this.#vault.refresh().then(() => {
        const state = this.#vault.$.state$.peek();
        end(state.kind === "failed" ? state : { kind: "idle" });
      });
    });
    return stop;
  }
}
