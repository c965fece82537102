/*
 * Builds the HTML page on which a browser chooses its user, out of the known users and the address
 * to go on to. One form has a button per user, which sends that user's `uid`; the other sends a
 * new `nickname`. Both carry the target in a hidden `redirect` field. The handler of the post
 * reads these three names, so they have to change on both sides together.
 */
import type { User } from "#/contracts/users";
import { browserLanguage, escapeHtml, smallPage } from "../http/small-page";
import { inLanguage } from "../localized";
import type { CloudRequest, CloudResponse } from "../service";

const texts = {
  title: { en: "Sign in to ZAVIK", zh: "登录 ZAVIK" },
  hint: {
    en: "This is the cloud on your own machine. Pick who you want to be: everybody has their own conversations, files and credits.",
    zh: "这是运行在本机上的云服务。请选择一个身份，每个人都有自己的对话、文件和额度。",
  },
  newUser: { en: "Or be somebody new", zh: "或者新建一个身份" },
  name: { en: "Name", zh: "名字" },
  create: { en: "Sign in", zh: "登录" },
};

const style = `
  .user { display: flex; align-items: center; gap: 12px; width: 100%; margin-top: 8px; padding: 10px 12px;
    text-align: start; background: none }
  .user:hover { background: var(--hover) }
  .user i { flex: none; width: 36px; height: 36px; border-radius: 50%; display: grid; place-items: center;
    font-style: normal; background: var(--hover); color: var(--accent) }
  .user span { min-width: 0 }
  .user small { display: block; color: var(--quiet) }
  .new { display: flex; gap: 8px }
  .new input { flex: 1; min-width: 0; padding: 8px 12px; background: none }
`;

/** Where one picks or makes a user in the browser, without a password. The browser then goes on to `target`. */
export function signInPage(request: CloudRequest, users: readonly User[], target: string): CloudResponse {
  const text = (name: keyof typeof texts) => inLanguage(texts[name], browserLanguage(request));
  // The `u` flag makes the dot take a whole code point, so an emoji as first character isn't cut
  // into half a surrogate pair. An empty nickname leaves the circle empty.
  const buttons = users.map(
    ({ uid, nickname, email }) => `
      <button class="user" name="uid" value="${escapeHtml(uid)}">
        <i aria-hidden="true">${escapeHtml(/./u.exec(nickname)?.[0] ?? "")}</i>
        <span>${escapeHtml(nickname)}<small>${escapeHtml(email)}</small></span>
      </button>`,
  );
  const redirect = `<input type="hidden" name="redirect" value="${escapeHtml(target)}">`;
  // Neither form has an action, so the browser posts to the address it is at, query included. That
  // is how `register_invite_code` gets to the handler of the post.
  const content = `
    <p>${text("hint")}</p>
    <form method="post">${redirect}${buttons.join("")}</form>
    <h2>${text("newUser")}</h2>
    <form method="post" class="new">${redirect}
      <input name="nickname" required maxlength="40" autocomplete="off" placeholder="${text("name")}" aria-label="${text("name")}">
      <button class="primary">${text("create")}</button>
    </form>`;
  return smallPage(request, text("title"), content, style);
}
