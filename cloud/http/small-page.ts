/*
 * Builds whole HTML pages as responses, in the language that the request asks for. A site made by
 * `createOpenedSite` uses one handler for both of its routes: it picks the language, turns the
 * requested path into markup and hands both to `smallPage`, which adds the frame and the shared
 * style. Titles are escaped on the way in, while `content` and `moreStyle` go in as they are, so
 * callers run their own texts through `escapeHtml` first.
 */
import { inLanguage, type Localized } from "../localized";
import type { CloudRequest, CloudResponse, CloudService } from "../service";
import { createRoutes } from "./routes";

/**
 * The dark scheme redefines the same variables, so a colour missing there keeps its light value.
 * `moreStyle` follows this text, so its rules win at equal specificity.
 */
const style = `
  :root { color-scheme: light dark; --ground: #ecf0f7; --card: #fff; --text: #1a2030; --quiet: #646d81; --line: #dce1ea;
    --accent: #5d5fd0; --on-accent: #fff; --hover: #eff2f7 }
  @media (prefers-color-scheme: dark) {
    :root { --ground: #161b22; --card: #1c222b; --text: #e9ecf2; --quiet: #98a2b3; --line: #343d4b; --accent: #a3a5f5;
      --on-accent: #161b22; --hover: #29313d }
  }
  * { box-sizing: border-box }
  body { margin: 0; min-height: 100vh; padding: 24px; display: grid; grid-template-columns: minmax(0, 400px);
    place-content: center; background: var(--ground); color: var(--text); font: 15px/1.5 system-ui, "PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif }
  main { padding: 32px; background: var(--card); border: 1px solid var(--line);
    border-radius: 16px; overflow-wrap: anywhere }
  h1 { margin: 0 0 8px; font-size: 22px; line-height: 1.3 }
  p { margin: 0 0 24px; color: var(--quiet) }
  p:last-child { margin: 0 }
  h2 { margin: 24px 0 8px; font-size: 13px; font-weight: 500; color: var(--quiet) }
  button, input { font: inherit; color: inherit; border-radius: 10px; border: 1px solid var(--line) }
  button { cursor: pointer }
  .primary { padding: 8px 16px; border-color: transparent; background: var(--accent); color: var(--on-accent) }
  :focus-visible { outline: 2px solid var(--accent); outline-offset: 2px }
`;

/** The language that the browser asks for, as the services name it. */
export function browserLanguage({ headers }: Pick<CloudRequest, "headers">): string {
  // Only the start of the header counts, not its weights: "zh-TW,en;q=0.8" gives "zh-CN", but
  // "en-US,zh;q=0.9" gives "en", as does a missing header.
  return headers["accept-language"]?.toLowerCase().startsWith("zh") ? "zh-CN" : "en";
}

/** A plain page in the client's colours. `content` is markup. */
export function smallPage(
  request: CloudRequest,
  title: string,
  content: string,
  moreStyle = "",
): CloudResponse {
  return {
    headers: { "content-type": "text/html; charset=utf-8" },
    body: `<!doctype html>
<html lang="${browserLanguage(request)}">
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width">
  <title>${escapeHtml(title)}</title>
  <style>${style}${moreStyle}</style>
  <main>
    <h1>${escapeHtml(title)}</h1>
    ${content}
  </main>
</html>`,
  };
}

/** A site whose pages the client only opens in the browser. */
export function createOpenedSite(name: string, title: Localized): CloudService {
  const hint = { en: "The real cloud has this page here:", zh: "真实的云服务在这里显示页面：" };
  const answer = (request: CloudRequest) => {
    const language = browserLanguage(request);
    // Decoding comes before escaping, so that "%3Cb%3E" becomes "<b>" and is then shown as text
    // instead of acting as a tag.
    const path = `<code>${escapeHtml(decodeURI(request.path))}</code>`;
    return smallPage(request, inLanguage(title, language), `<p>${inLanguage(hint, language)} ${path}</p>`);
  };
  return createRoutes(name, { "GET /": answer, "GET /*": answer });
}

export function escapeHtml(text: string): string {
  // One pass replaces all five characters, so the ampersands it writes are not escaped again:
  // "a<b" becomes "a&#60;b". Both kinds of quotes are covered, so the result also fits into a
  // quoted attribute.
  return text.replaceAll(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}
