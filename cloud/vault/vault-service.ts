/*
 * Offers the vault over HTTP: listing, saving and deleting items, and signing in to other
 * services. A sign-in takes several requests: one begins it and answers the address of the
 * provider's page, that page posts the user's answer, and the callback's parameters come back to
 * the "save" route. Routes for items and credentials act for the signed-in user; the provider's
 * page is found by its session alone.
 */
import { SecretInput, SignInRequest, SignInReturn, type VaultPage } from "#/contracts/vault";
import { HttpError } from "../http/http-error";
import { cutPage } from "../http/page";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudContext, CloudRequest, CloudService } from "../service";
import { providerPage, refusedPage } from "./provider-page";
import { Vault } from "./vault";

const itemsPerPage = 20;

/** Keeps secrets and credentials, and signs users in to other services. */
export function createVaultService({ state, clock, settings }: CloudContext): CloudService {
  const vault = new Vault(state, clock);

  // Serves two routes: without an id the sign-in will make a new credential, with one it renews an
  // existing item, which must be the user's own.
  const beginSignIn = async (request: CloudRequest, id?: string) => {
    const { uid } = signedInUser(request);
    if (id) ownItem(uid, id);
    const signIn = SignInRequest.parse(await request.json());
    // Whoever gets the browser afterwards gets what finishes the sign-in.
    const { callbackURL } = signIn;
    // canParse goes first because new URL throws on a malformed address. Whole origins are
    // compared, so an address that merely begins like one of ours is refused.
    if (!URL.canParse(callbackURL) || !settings.pageOrigins.includes(new URL(callbackURL).origin))
      throw new HttpError(400, "A sign-in ends at a page of ours", "BAD_REQUEST");
    const url = `${settings.endpoints.PROD.vaultServiceURL}/provider/${vault.beginSignIn(uid, signIn, id)}`;
    return { json: { url } };
  };

  // Looks only among the user's own items, so the id of somebody else's gets the same 404 as one
  // that doesn't exist.
  const ownItem = (uid: string, id: string) => {
    const item = vault.itemsOf(uid).get(id);
    if (!item) throw new HttpError(404, "The vault has no such item", "NOT_FOUND");
    return item;
  };

  return createRoutes("vault", {
    "GET /v1/vaultlet": (request) => {
      const items = [...vault.itemsOf(signedInUser(request).uid).values()];
      const { data, next } = cutPage(items, request.query.get("nextToken"), itemsPerPage);
      return { json: { vaultlets: data, nextToken: next } satisfies VaultPage };
    },

    "DELETE /v1/vaultlet/:id": (request, id = "") => {
      const { uid } = signedInUser(request);
      ownItem(uid, id);
      vault.itemsOf(uid).delete(id);
      return { json: {} };
    },

    "POST /v1/secret/vaultlet": async (request) => {
      const { uid } = signedInUser(request);
      return { json: { id: vault.saveSecret(uid, SecretInput.parse(await request.json())) } };
    },

    "PUT /v1/secret/vaultlet/:id": async (request, id = "") => {
      const { uid } = signedInUser(request);
      // saveSecret stores under whatever id it gets, so without this check an update of an unknown
      // id would create an item.
      ownItem(uid, id);
      vault.saveSecret(uid, SecretInput.parse(await request.json()), id);
      return { json: {} };
    },

    "POST /v1/credential/oauth2/vaultlet": (request) => beginSignIn(request),
    "PUT /v1/credential/oauth2/vaultlet/:id": beginSignIn,

    "POST /v1/credential/oauth2/vaultlet/save": async (request) => {
      const { uid } = signedInUser(request);
      return { json: { id: vault.finishSignIn(uid, SignInReturn.parse(await request.json())) } };
    },

    "GET /provider/:session": (request, session = "") => providerPage(request, vault.sessionOf(session).type),

    "POST /provider/:session": async (request, session = "") => {
      const form = new URLSearchParams((await request.bytes()).toString());
      // Status 303 makes the browser fetch the callback page with GET instead of posting the form
      // again.
      if (form.get("answer") === "allow") return { status: 303, headers: { location: vault.allow(session) } };
      vault.refuse(session);
      return refusedPage(request);
    },
  });
}
