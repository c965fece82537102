import type { Locator, Page } from "playwright-core";

export const button = (place: Page | Locator, name: string | RegExp): Locator =>
  place.getByRole("button", { name, exact: true });
