/** The request by which the page lets the host encrypt a text with the system's key store, and decrypt it again. */
export const keyStoreRequest = "key-store";

export type KeyStoreRequest =
  | { readonly protect: string }
  /** What a request to protect has answered. */
  | { readonly reveal: string };

/** Nothing where there is no key store, or where the text was protected for somebody else. */
export type KeyStoreAnswer = string | undefined;
