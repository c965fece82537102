/*
 * Builds the two pages that stand in for another service during a sign-in: one that asks for
 * consent, and one that confirms a refusal. Both pick their language from the request. They change
 * no state; the vault's routes act on the answer.
 */
import { escapeHtml, browserLanguage, smallPage } from "../http/small-page";
import { inLanguage } from "../localized";
import type { CloudRequest, CloudResponse } from "../service";

const texts = {
  title: { en: "Let ZAVIK use your account?", zh: "允许 ZAVIK 使用你的账户？" },
  hint: {
    en: "On your own machine this page stands for the sign-in page of",
    zh: "在本机上，此页面代替以下服务的登录页：",
  },
  allow: { en: "Allow", zh: "允许" },
  refuse: { en: "Refuse", zh: "拒绝" },
  refused: { en: "You have refused", zh: "你已拒绝" },
  close: { en: "Nothing was connected. You can close this window.", zh: "没有建立连接，可以关闭此窗口。" },
};

const style = `
  form { display: flex; gap: 8px }
  form button:not(.primary) { padding: 8px 16px; background: none }
  form button:not(.primary):hover { background: var(--hover) }
`;

/** Plays the other service, on whose page one signs in. */
export function providerPage(request: CloudRequest, type: string): CloudResponse {
  const text = (name: keyof typeof texts) => inLanguage(texts[name], browserLanguage(request));
  // The form names no address, so it posts back to the page's own, which carries the session. The
  // route compares the answer with "allow", so that value must stay the same in both places. The
  // type came with somebody's request and is therefore escaped.
  const content = `
    <p>${text("hint")} <code>${escapeHtml(type)}</code></p>
    <form method="post">
      <button class="primary" name="answer" value="allow">${text("allow")}</button>
      <button name="answer" value="refuse">${text("refuse")}</button>
    </form>`;
  return smallPage(request, text("title"), content, style);
}

export function refusedPage(request: CloudRequest): CloudResponse {
  const language = browserLanguage(request);
  return smallPage(
    request,
    inLanguage(texts.refused, language),
    `<p>${inLanguage(texts.close, language)}</p>`,
  );
}
