// Paths of the vault service.

/** Lists items, and with "/" and an id deletes one. @public */
export const vaultletPath = "/v1/vaultlet";
/** Creates a secret, and with "/" and an id changes one. @public */
export const secretVaultletPath = "/v1/secret/vaultlet";
/** Creates and changes OAuth credentials; "/save" finishes a sign-in. @public */
export const oauth2VaultletPath = "/v1/credential/oauth2/vaultlet";
