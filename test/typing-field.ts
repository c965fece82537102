import type { Locator, Page } from "playwright-core";

/** The field that has the keyboard. One that has just opened may get it late, and what is typed before that is lost. */
export function typingField(page: Page): Locator {
  return page.locator(":is(input, textarea, [contenteditable=true]):focus");
}
