/*
 * Renders a sentence with two links inside an I18nProvider and compares the whole HTML before and
 * after a switch of language, so that a text or lang attribute that lagged behind would show.
 */
import { act, render } from "@testing-library/react";
import { expect, test } from "vitest";
import { createPageI18n } from "#/texts/page-texts";
import { SlotText } from "./slot-text";
import { I18nProvider, useLanguage, useTranslate } from "./use-translate";

function Terms() {
  const t = useTranslate();
  return (
    <p lang={useLanguage()}>
      <SlotText
        text={t.slotted("chatWeb.loginContent")}
        slots={{ terms: <a>{t("chatWeb.terms")}</a>, privacy: <a>{t("chatWeb.privacy")}</a> }}
      />
    </p>
  );
}

test("switching the language changes every text on screen at once", async () => {
  const i18n = await createPageI18n("en");
  const { container, unmount } = render(
    <I18nProvider i18n={i18n}>
      <Terms />
    </I18nProvider>,
  );
  expect(container.innerHTML).toBe(
    '<p lang="en">By continuing, you agree to our <a>User Agreement</a> and <a>Privacy Policy</a>.</p>',
  );
  // Nothing is rendered again by hand: the provider must hear of the switch from its cells and
  // pass it on.
  await act(() => i18n.switchLang("zh-CN"));
  expect(container.innerHTML).toBe(
    '<p lang="zh-CN">继续即代表你已阅读并同意<a>用户协议</a>和<a>隐私政策</a>。</p>',
  );
  unmount();
});
