import { derive } from "#/base/cell";
import { persistedCell } from "#/base/persisted-cell";
import { storedSize } from "#/base/stored-size";

/** How wide the list of blocks beside the canvas is, and how high the packages below it. */
export const sideWidth$ = storedSize("kesh-web-ide-side-width", {
  initial: 240,
  smallest: 120,
  largest: 500,
});
export const sideHeight$ = storedSize("kesh-web-ide-side-height", {
  initial: 200,
  smallest: 100,
  largest: 400,
});
export const isSideShown$ = persistedCell({
  key: "kesh-web-ide-compact-sidebar-visible",
  read: (text) => text === "true",
  write: String,
});

/** How much room the list of blocks takes where there is enough. */
export const wantedSide$ = derive(() => (isSideShown$.value ? sideWidth$.value : 0));
