/*
 * Renders the pages that a browser shows while paying and while changing a plan, in the browser's
 * language. These functions only turn their arguments into HTML and change no state: the forms
 * post back to the address they were opened at, and the billing routes do the work and render the
 * next page. The names and the choice of plans come from `planOffers`, so a new offer gets its
 * button without a change here.
 */
import { browserLanguage, escapeHtml, smallPage } from "../http/small-page";
import { inLanguage } from "../localized";
import type { CloudRequest, CloudResponse } from "../service";
import { planOffers, type Subscription } from "./subscriptions";

const texts = {
  credits: { en: "Buy credits", zh: "购买额度" },
  plan: { en: "Subscribe to", zh: "订阅" },
  hint: { en: "No money changes hands on your own machine.", zh: "本机上的云服务不会真的扣款。" },
  pay: { en: "Pay", zh: "支付" },
  perMonth: { en: "a month", zh: "每月" },
  paid: { en: "Thank you", zh: "谢谢" },
  goBack: { en: "The credits are yours. Go back to ZAVIK.", zh: "额度已到账，请返回 ZAVIK。" },
  toZavik: { en: "To ZAVIK", zh: "返回 ZAVIK" },
  portal: { en: "Your plan", zh: "你的订阅" },
  noPlan: { en: "You have no plan.", zh: "你还没有订阅。" },
  current: { en: "You have", zh: "当前订阅：" },
  next: { en: "After this month:", zh: "本月结束后：" },
  ending: { en: "no plan", zh: "不再订阅" },
  change: { en: "Change to", zh: "改为" },
  keep: { en: "Keep", zh: "保留" },
  cancel: { en: "Cancel the plan", zh: "取消订阅" },
};

const style = `
  a { color: var(--accent) }
  form { display: grid; gap: 8px }
  form button:not(.primary) { padding: 8px 16px; background: none }
  form button:not(.primary):hover { background: var(--hover) }
`;

const textsFor = (request: CloudRequest) => (name: keyof typeof texts) =>
  inLanguage(texts[name], browserLanguage(request));

/** Asks for a payment; `plan` is the name of what is paid every month. */
export function paymentPage(
  request: CloudRequest,
  title: "credits" | "plan",
  dollars: number,
  plan?: string,
): CloudResponse {
  const text = textsFor(request);
  // Reads "Pay $20" for credits and "Pay $20 a month" for a plan. The first dollar sign is the
  // currency, the second opens the placeholder.
  const pay = `${text("pay")} $${dollars}${plan ? ` ${text("perMonth")}` : ""}`;
  // Without an action the form keeps the query of the page, from which the post of a plan reads
  // `plan`, `user_id` and `redirect` again.
  const form = `<p>${text("hint")}</p><form method="post"><button class="primary">${pay}</button></form>`;
  // Joining treats a missing plan as empty, which leaves a space at the end for `trim` to remove.
  return smallPage(request, [text(title), plan].join(" ").trim(), form);
}

export function thankYouPage(request: CloudRequest, redirect: string | null): CloudResponse {
  const text = textsFor(request);
  // Links only to absolute http and https addresses. Null, a path such as "/chat" or an `app:`
  // address gives the page without a link. `canParse` has to come first, since `new URL` throws on
  // what it can't parse.
  const isWebPage = redirect && URL.canParse(redirect) && /^https?:$/.test(new URL(redirect).protocol);
  const link = isWebPage ? `<p><a href="${escapeHtml(redirect)}">${text("toZavik")}</a></p>` : "";
  return smallPage(request, text("paid"), `<p>${text("goBack")}</p>${link}`, style);
}

/** Where a plan is changed or cancelled. */
export function planButtons(request: CloudRequest, { plans, schedules }: Subscription): CloudResponse {
  const text = textsFor(request);
  const [plan] = plans;
  // A scheduled cancellation has no target plan, so a missing id gives the words for having no
  // plan.
  const nameOf = (id = "") => planOffers.get(id)?.name ?? text("ending");
  if (!plan) return smallPage(request, text("portal"), `<p>${text("noPlan")}</p>`);
  const [next] = schedules;
  const button = (value: string, label: string) => `<button name="plan" value="${value}">${label}</button>`;
  // Every other plan gets a button to change to it. The current one gets its button only while a
  // change is pending: choosing it again makes `change` drop the schedule.
  const buttons = [...planOffers.keys()].map((id) => {
    if (id !== plan) return button(id, `${text("change")} ${nameOf(id)}`);
    return next ? button(id, `${text("keep")} ${nameOf(id)}`) : "";
  });
  // With `ai_max` now and `ai_pro` scheduled, the page says "You have Max. After this month: Pro".
  const coming = next ? ` ${text("next")} ${nameOf(next.targetPlan)}` : "";
  const content = `
    <p>${text("current")} ${nameOf(plan)}.${coming}</p>
    <form method="post">${buttons.join("")}${button("", text("cancel"))}</form>`;
  return smallPage(request, text("portal"), content, style);
}
