/**
 * Tells which addresses fit patterns such as "https://*.maker.test/*", as browsers read them: "*." stands for any names
 * before a domain or none, and "*" as the scheme for any of the web.
 */
export function addressMatcher(patterns: readonly string[]): (url: string) => boolean {
  const rules = patterns.map((pattern) => {
    const [, scheme = "", host = "", path = ""] = /^([^:]+):\/\/([^/]*)(\/.*)$/.exec(pattern) ?? [];
    const schemes = scheme === "*" ? "(?:https?|wss?)" : literal(scheme);
    const hosts = host.startsWith("*.")
      ? `(?:[^/]+\\.)?${literal(host.slice(2))}`
      : host === "*"
        ? "[^/]+"
        : literal(host);
    return new RegExp(`^${schemes}://${hosts}${path.split("*").map(literal).join(".*")}$`, "s");
  });
  return (url) => rules.some((rule) => rule.test(url));
}

const literal = (text: string) => text.replaceAll(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`);
