/** The first of a start's arguments that is a link of this application. */
export const linkAmong = (argv: readonly string[], scheme: string): string | undefined =>
  argv.find((argument) => argument.startsWith(`${scheme}://`));

/** Tells whether a link leads back from a sign-in. */
export const isSigninLink = (link: string, scheme: string): boolean =>
  link.startsWith(`${scheme}://`) && URL.canParse(link) && new URL(link).host === "signin";
