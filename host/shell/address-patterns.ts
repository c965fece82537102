import { literalPattern } from "#/base/literal-pattern";

/**
 * Tells which addresses fit patterns such as "https://*.maker.test/*", as browsers read them: "*." stands for any names
 * before a domain or none, and "*" as the scheme for any of the web.
 */
export function addressMatcher(patterns: readonly string[]): (url: string) => boolean {
  const rules = patterns.map((pattern) => {
    const [, scheme = "", host = "", path = ""] = /^([^:]+):\/\/([^/]*)(\/.*)$/.exec(pattern) ?? [];
    const schemes = scheme === "*" ? "(?:https?|wss?)" : literalPattern(scheme);
    const hosts = host.startsWith("*.")
      ? `(?:[^/]+\\.)?${literalPattern(host.slice(2))}`
      : host === "*"
        ? "[^/]+"
        : literalPattern(host);
    return new RegExp(`^${schemes}://${hosts}${path.split("*").map(literalPattern).join(".*")}$`, "s");
  });
  return (url) => rules.some((rule) => rule.test(url));
}
