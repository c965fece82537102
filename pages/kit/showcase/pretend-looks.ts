const looks = {
  ":hover": '[data-look="hover"] *',
  ":active": '[data-look="active"] *',
  ":focus-visible":
    '[data-look="focus"] :where(button, input, textarea, [tabindex]):where(:not([tabindex="-1"]))',
  ":focus-within": '[data-look="focus"] :where(:has(> input))',
};

let isDone = false;

/** From now on what stands in an element with `data-look="hover"` looks as if the pointer were there, and so on. */
export function pretendLooks(): void {
  if (isDone) return;
  isDone = true;
  for (const { cssRules } of document.styleSheets) addLooks(cssRules);
}

function addLooks(rules: CSSRuleList): void {
  for (const rule of rules) {
    if (rule instanceof CSSStyleRule) {
      rule.selectorText = rule.selectorText.replaceAll(
        /:(hover|active|focus-visible|focus-within)\b/g,
        (state) => `:is(${state}, ${looks[state as keyof typeof looks]})`,
      );
    }
    if ("cssRules" in rule) addLooks(rule.cssRules as CSSRuleList);
  }
}
