/*
 * Stacks the sections of the showcase below a top bar. It holds no state and hands the sections no
 * props: each brings its own example data, and the order here is the order on the page. A new
 * section appears only once it is added to this list.
 */
import { OverlayScrollbar } from "../theme/overlay-scrollbar";
import { ChatTopBar } from "../top-bar";
import { Buttons } from "./buttons";
import { Choices } from "./choices";
import { Colours } from "./colours";
import { Fields } from "./fields";
import { ForeignContent } from "./foreign-content";
import { Icons } from "./icons";
import { Lists } from "./lists";
import { Messages } from "./messages";
import { Popups } from "./popups";
import { Rows } from "./rows";
import { Uploads } from "./uploads";
import styles from "./showcase-page.module.css";

/** Every widget of the kit in every state, for who builds pages. Only development builds have it. */
export function ShowcasePage() {
  // The top bar stands outside the scroll area, so it isn't part of what scrolls.
  return (
    <div className={styles.page}>
      <ChatTopBar title="Showcase" />
      <OverlayScrollbar className={styles.scroller}>
        <main className={styles.specimens}>
          <Colours />
          <Buttons />
          <Fields />
          <Choices />
          <Popups />
          <Rows />
          <Lists />
          <Uploads />
          <Messages />
          <Icons />
          <ForeignContent />
        </main>
      </OverlayScrollbar>
    </div>
  );
}
