import { tryParseJson } from "#/base/json";
import { fetchAllPages } from "#/base/paged-fetch";
import type { SecretInput, SignInRequest, SignInReturn, Vaultlet, VaultPage } from "#/contracts/vault";
import { backendEndpointTables, getEnvironmentLabel } from "#/pages/client/endpoints";
import { fetchAnswer } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";
import { oauth2VaultletPath, secretVaultletPath, vaultletPath } from "#/pages/client/vault-paths";

/** The service that keeps what only its user may see. */
export const vaultService = {
  listItems(): Promise<Vaultlet[]> {
    return fetchAllPages(async (token?: string) => {
      const query = token ? `?nextToken=${encodeURIComponent(token)}` : "";
      const page = await ask<VaultPage | null>("GET", vaultletPath + query);
      return { items: page?.vaultlets ?? [], next: page?.nextToken };
    });
  },

  async createSecret(secret: SecretInput): Promise<string> {
    return (await ask<{ readonly id: string }>("POST", secretVaultletPath, secret)).id;
  },

  async updateSecret(id: string, secret: SecretInput): Promise<void> {
    await send("PUT", `${secretVaultletPath}/${encodeURIComponent(id)}`, { ...secret, id, kind: "secret" });
  },

  async deleteItem(id: string): Promise<void> {
    await send("DELETE", `${vaultletPath}/${encodeURIComponent(id)}`);
  },

  /** Answers the address at which the user signs in to the other service. An id names the credential to renew. */
  async beginSignIn(request: SignInRequest, id?: string): Promise<string> {
    const begin = (method: string, path: string, body: object) =>
      ask<{ readonly url: string }>(method, path, body);
    const { url } = id
      ? await begin("PUT", `${oauth2VaultletPath}/${encodeURIComponent(id)}`, { id, ...request })
      : await begin("POST", oauth2VaultletPath, request);
    return url;
  },

  async finishSignIn(answer: SignInReturn): Promise<void> {
    await send("POST", `${oauth2VaultletPath}/save`, answer);
  },
};

async function ask<T>(method: string, path: string, body?: object): Promise<T> {
  const answer = tryParseJson(await send(method, path, body));
  // The parser's own error would quote the answer.
  if (answer === undefined) throw new RequestError("The vault service has answered something else than JSON");
  return answer as T;
}

async function send(method: string, path: string, body?: object): Promise<string> {
  const { vaultServiceURL } = backendEndpointTables[getEnvironmentLabel()];
  const { text } = await fetchAnswer(vaultServiceURL + path, {
    method,
    headers: { accept: "application/json", "content-type": "application/json" },
    ...(body && { body: JSON.stringify(body) }),
    cache: "no-store", // the browser would keep the secrets on disk
    tries: 3,
    // A refusal may repeat what was refused, and errors go to the log.
    toError: ({ status }) => new RequestError(`The vault service has answered with status ${status}`, status),
  });
  return text;
}
