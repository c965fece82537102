/*
 * Checks how VaultStore joins listings with changes made meanwhile, and how ServiceSignIn learns
 * from the store's list that a sign-in has ended. Each test gives the store a service with some
 * methods of its own, so nothing goes over the network. Where the order of answers matters,
 * vaultOf holds every page back until the test releases it. Stores and sign-ins are disposed at
 * the end of most tests.
 */
import { expect, test, vi } from "vitest";
import { sleep } from "#/base/sleep";
import type { SecretInput, SignInRequest } from "#/contracts/vault";
import { type Credential, readVaultlet, type Secret, type Vaultlet } from "#/pages/client/records/vault";
import { RequestError } from "#/pages/client/request-error";
import { ServiceSignIn } from "./sign-in/service-sign-in";
import { vaultService } from "./vault-service";
import { VaultStore } from "./vault-store";

const secret: SecretInput = { name: "Mail", type: "Custom", value: [], updatedAt: 1 };
const credential: Credential = {
  id: "c",
  name: "Documents",
  kind: "credential",
  type: "google_docs_oauth2",
  updatedAt: 1,
  metadata: { isUserDefined: false },
};

/** A vault whose service answers a page for each item, by hand. */
function vaultOf(items: Vaultlet[]) {
  // Resolvers of the pages that were asked for and not yet answered, the oldest first.
  const pages: (() => void)[] = [];
  const store = new VaultStore({
    ...vaultService,
    async *listItems() {
      // An empty vault still answers one empty page, so that answerPage has something to release.
      // The copy is taken when a listing starts: what createSecret pushes later isn't in a listing
      // under way.
      for (const item of items.length > 0 ? [...items] : [undefined]) {
        await new Promise<void>((resolve) => pages.push(resolve));
        yield item ? [item] : [];
      }
    },
    createSecret: async (input) => {
      items.push({ ...input, id: "s", kind: "secret" });
      return "s";
    },
    deleteItem: async () => {},
  });
  const names = () => store.$.vaultItems$.peek().map(({ name }) => name);
  const answerPage = async () => {
    // Until the store has asked for a page, shift() gives undefined, and calling that throws,
    // which makes waitFor try again.
    await vi.waitFor(() => pages.shift()!());
    // Lets the pending promises run first, so that the store has taken the page before the test
    // looks at it.
    await new Promise((resolve) => setTimeout(resolve));
  };
  return { store, names, answerPage };
}

test("each page shows as it comes, only the last one takes away, and none undoes what was changed since", async () => {
  const credentials = ["A", "B", "C"].map((name) => ({ ...credential, id: name, name }));
  const items: Vaultlet[] = [...credentials];
  const { store, names, answerPage } = vaultOf(items);
  // Not awaited: it can't end before the three pages are released below.
  const refreshed = store.refresh();
  await answerPage();
  expect([names(), store.$.state$.peek().kind]).toEqual([["A"], "loading-more"]);
  await store.createSecret(secret);
  await answerPage();
  await store.deleteItem("A");
  await answerPage();
  await refreshed;
  // The listing found A before its removal, and began before Mail was there. Both changes are
  // newer than the listing, so A stays away and Mail stays, after the found items.
  expect([names(), store.$.state$.peek().kind]).toEqual([["B", "C", "Mail"], "ready"]);

  // Empties the array in place, because the service reads this very one, and leaves C alone in it.
  items.splice(0, Infinity, credentials[2]!);
  const again = store.refresh();
  // A new refresh keeps the three known items until its last page; then B and Mail, which are on
  // no page, leave.
  expect(names()).toHaveLength(3);
  await answerPage();
  await again;
  expect(names()).toEqual(["C"]);

  // Disposing empties the list, and the page that comes afterwards must not fill it again.
  const late = store.refresh();
  store.dispose();
  await answerPage();
  await late;
  expect(names()).toEqual([]);
});

test("saving a secret deletes nothing of it that can't be read", async () => {
  const saved: unknown[] = [];
  const pairs = [{ key: "PASSWORD", value: "tea" }, null, { key: "PORT", value: 25 }];
  const stored = readVaultlet({ ...secret, id: "s", kind: "secret", value: pairs, note: "Mine" })!;
  const store = new VaultStore({
    ...vaultService,
    listItems: async function* () {
      yield [stored];
    },
    updateSecret: async (_, changed) => void saved.push(changed),
  });
  await store.refresh();
  const [former] = store.$.secrets$.peek();
  await store.updateSecret(former!, { ...secret, value: [{ key: "PASSWORD", value: "coffee" }] });
  // The update names neither the note nor PORT, yet both go back to the service beside the new
  // password. Arrays must match in length here, so the null pair is not among what is sent.
  expect(saved).toMatchObject([{ note: "Mine", value: [{ value: "coffee" }, { key: "PORT", value: 25 }] }]);
  store.dispose();
});

const request: SignInRequest = {
  name: "Documents",
  type: "google_docs_oauth2",
  isUserDefined: false,
  callbackURL: "https://zavik.test/back",
};
// A sign-in succeeds when the list holds a credential that is new or newer: updatedAt going from 1
// to 2 counts, staying at 1 doesn't. A secret of the same name and id doesn't count either.
test.each([
  { name: "a new credential", before: [], after: [credential], status: "succeeded" },
  {
    name: "a renewed one",
    before: [credential],
    after: [{ ...credential, updatedAt: 2 }],
    status: "succeeded",
  },
  { name: "the old one", before: [credential], after: [credential], status: "running" },
  {
    name: "a secret",
    before: [],
    after: [{ ...secret, name: "Documents", id: "c", kind: "secret" }],
    status: "running",
  },
] as { name: string; before: Vaultlet[]; after: Vaultlet[]; status: string }[])(
  "a sign-in after which the vault holds $name: $status",
  async ({ before, after, status }) => {
    const items = [...before];
    const { store, answerPage } = vaultOf(items);
    const refresh = async () => {
      const refreshed = store.refresh();
      await answerPage();
      await refreshed;
    };
    // Gives the store the list from before the sign-in, against which the later one is compared.
    await refresh();
    const signIn = new ServiceSignIn(store, async () => undefined, { beginSignIn: async () => "" });
    await signIn.start(request);
    items.splice(0, Infinity, ...after);
    await refresh();
    expect(signIn.$.status$.peek().kind).toBe(status);
    signIn.dispose();
    store.dispose();
  },
);

test("a sign-in in the browser ends also where each list takes longer than the pause between them", async () => {
  vi.useFakeTimers();
  const listItems = async function* () {
    await sleep(4000);
    yield [credential];
  };
  const store = new VaultStore({ ...vaultService, listItems });
  // Not awaited: the fake clock stands still until it is advanced below, so this list of four
  // seconds couldn't end here.
  void store.refresh();
  const signIn = new ServiceSignIn(store, async () => undefined, { beginSignIn: async () => "" });
  await signIn.start(request);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(signIn.$.status$.peek().kind).toBe("succeeded");
  signIn.dispose();
  store.dispose();
});

test("a sign-in that can't begin says so, unless nobody waits for it any more", async () => {
  const { store } = vaultOf([]);
  const beginSignIn = () => Promise.reject(new RequestError("refused", 400));
  const signIn = new ServiceSignIn(store, async () => undefined, { beginSignIn });
  await signIn.start(request);
  expect(signIn.$.status$.peek()).toMatchObject({ kind: "failed", error: { status: 400 } });
  const started = signIn.start(request);
  // Comes before the refusal is handled, which then must leave the status at idle instead of
  // failed.
  signIn.cancel();
  await started;
  expect(signIn.$.status$.peek().kind).toBe("idle");
  signIn.dispose();
  store.dispose();
});

test("windows that change different values of a secret keep each other's, and tell of the same one", async () => {
  const pairs = (values: Record<string, string>) =>
    Object.entries(values).map(([key, value]) => ({ key, value }));
  const former: Secret = {
    ...secret,
    id: "s",
    kind: "secret",
    value: pairs({ user: "ann", key: "old", host: "a" }),
  };
  // What the vault holds by now: since `former`, another window has renamed the secret, changed
  // key from old to new and added port.
  let stored: Secret = {
    ...former,
    name: "Post",
    value: pairs({ user: "ann", key: "new", port: "25", host: "a" }),
  };
  const store = new VaultStore({
    ...vaultService,
    listItems: async function* () {
      yield [stored];
    },
    updateSecret: async (id, input) => void (stored = { ...input, id, kind: "secret" }),
  });
  await store.refresh();
  await store.updateSecret(former, { ...secret, value: pairs({ user: "bob", key: "old" }) });
  // This window changed user and dropped host, and both hold. The other's name, key and port stay,
  // since this window left them as they were in `former`.
  expect(stored).toMatchObject({ name: "Post", value: pairs({ user: "bob", key: "new", port: "25" }) });
  expect(store.$.secrets$.peek()).toEqual([stored]);
  expect(store.replaced$("s").peek()).toBeUndefined();
  await store.updateSecret(former, { ...secret, value: pairs({ user: "ann", key: "mine" }) });
  // Both sides changed key from old, one to new and the other to mine, so the replaced new is
  // told. The user isn't, because this window left it at ann.
  expect(store.replaced$("s").peek()).toEqual([{ key: "key", value: "new" }]);
  store.dispose();
});
