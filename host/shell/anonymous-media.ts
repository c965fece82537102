/** Whether a film or a sound is asked for without cookies. Only then does the request name the page from which it comes. */
export const isAnonymous = (headers: Readonly<Record<string, string>>): boolean =>
  Object.keys(headers).some((name) => name.toLowerCase() === "origin");
