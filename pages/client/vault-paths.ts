// Paths of the vault service.

/** Lists items, and with "/" and an id deletes one. */
export const vaultletPath = "/v1/vaultlet";
/** Creates a secret, and with "/" and an id changes one. */
export const secretVaultletPath = "/v1/secret/vaultlet";
/** Creates and changes OAuth credentials; "/save" finishes a sign-in. */
export const oauth2VaultletPath = "/v1/credential/oauth2/vaultlet";
