/** Tells whether the system's browser is the one to open an address. */
export const isWebAddress = (url: string): boolean => /^https?:\/\//i.test(url);
