import { tryParseJson } from "#/base/json";
import { fetchPages } from "#/base/paged-fetch";
import {
  entriesReader,
  fieldsOf,
  needed,
  orNull,
  type Reader,
  recordReader,
  textOf,
} from "#/base/read-fields";
import type { SecretInput, SignInRequest, SignInReturn } from "#/contracts/vault";
import { backendEndpointTables, getEnvironmentLabel } from "#/pages/client/endpoints";
import { readVaultlet, type Vaultlet } from "#/pages/client/records/vault";
import { fetchAnswer, readAnswer } from "#/pages/client/request";
import { RequestError, UnreadableAnswerError } from "#/pages/client/request-error";
import { oauth2VaultletPath, secretVaultletPath, vaultletPath } from "#/pages/client/vault-paths";

/** An empty vault may answer null. */
const readPage = orNull(recordReader({ vaultlets: entriesReader(readVaultlet), nextToken: textOf }));
const readId = recordReader({ id: needed(textOf) });
const readSignIn = recordReader({ url: needed(textOf) });

/** The service that keeps what only its user may see. */
export const vaultService = {
  /** All items, page by page. */
  listItems(): AsyncIterable<readonly Vaultlet[]> {
    return fetchPages(async (token?: string) => {
      const query = token ? `?nextToken=${encodeURIComponent(token)}` : "";
      const page = await ask("GET", vaultletPath + query, readPage);
      return { items: page?.vaultlets ?? [], next: page?.nextToken };
    });
  },

  async createSecret(secret: SecretInput): Promise<string> {
    return (await ask("POST", secretVaultletPath, readId, secret)).id;
  },

  async updateSecret(id: string, secret: SecretInput): Promise<void> {
    await send("PUT", `${secretVaultletPath}/${encodeURIComponent(id)}`, { ...secret, id, kind: "secret" });
  },

  async deleteItem(id: string): Promise<void> {
    await send("DELETE", `${vaultletPath}/${encodeURIComponent(id)}`);
  },

  /** Answers the address at which the user signs in to the other service. An id names the credential to renew. */
  async beginSignIn(request: SignInRequest, id?: string): Promise<string> {
    const { url } = id
      ? await ask("PUT", `${oauth2VaultletPath}/${encodeURIComponent(id)}`, readSignIn, { id, ...request })
      : await ask("POST", oauth2VaultletPath, readSignIn, request);
    return url;
  },

  async finishSignIn(answer: SignInReturn): Promise<void> {
    await send("POST", `${oauth2VaultletPath}/save`, answer);
  },
};

async function ask<T>(method: string, path: string, read: Reader<T>, body?: object): Promise<T> {
  return readAnswer(await send(method, path, body), read, `the vault to ${method}`);
}

/** Answers the JSON that has come, if any. */
async function send(method: string, path: string, body?: object): Promise<unknown> {
  const { vaultServiceURL } = backendEndpointTables[getEnvironmentLabel()];
  // A refusal may repeat what was refused, and errors go to the log.
  const toError = ({ status }: { readonly status: number }) =>
    new RequestError(`The vault service has answered with status ${status}`, status);
  const answer = await fetchAnswer(vaultServiceURL + path, {
    method,
    // Nothing to send is described by no type: with one, the browser would ask before each page whether it may.
    headers: { accept: "application/json", ...(method !== "GET" && { "content-type": "application/json" }) },
    ...(body && { body: JSON.stringify(body) }),
    tries: 3,
    toError,
  });
  // The parser's own error would quote the answer.
  const found = tryParseJson(answer.text);
  if (found === undefined && answer.text.trim() !== "")
    throw new UnreadableAnswerError(`the vault to ${method}`);
  if (fieldsOf(found).success === false) throw toError(answer);
  return found;
}
