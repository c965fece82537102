/*
 * Shows list rows, user avatars and a draggable divider, each in a specimen of its own. The rows
 * cover the plain, the current and the overlong case, the last with an action button. The avatars
 * come from a fixed list of users, while the divider keeps its width in local state.
 */
import { Fragment, useState } from "react";
import { guestUser } from "#/pages/client/user-profile";
import { IconButton } from "../icon-button";
import { ListRow } from "../list-row";
import { ResizeHandle } from "../resize-handle";
import { UserAvatar } from "../user-avatar";
import { Looks } from "./looks";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

export function Rows() {
  return (
    <>
      <Specimen title="Rows">
        <Looks>
          <div className={styles.list}>
            <ListRow icon="i-hugeicons:edit-02">New chat</ListRow>
            <ListRow icon="i-hugeicons:puzzle" current>
              The current page
            </ListRow>
            <ListRow actions={<IconButton icon="i-hugeicons:more-horizontal" label="More" />}>
              A conversation about a title that is too long for its row
            </ListRow>
          </div>
        </Looks>
      </Specimen>
      <Specimen title="Avatars">
        <Avatars />
      </Specimen>
      <Specimen title="A divider">
        <Divided />
      </Specimen>
    </>
  );
}

/**
 * Copies of the guest that differ in name: Latin letters, Chinese characters, and no name at all.
 * The nicknames serve as React keys below, so another user needs a nickname not yet in the list.
 */
const users = [
  { ...guestUser, nickname: "Alex Morgan" },
  { ...guestUser, nickname: "林晓" },
  { ...guestUser, nickname: "", username: "" },
];

function Avatars() {
  return users.map((user) => (
    <Fragment key={user.nickname}>
      <UserAvatar user={user} />
      <UserAvatar user={user} size={40} dot />
    </Fragment>
  ));
}

function Divided() {
  // The width goes to the handle as its offset and comes back through `onChange`, so the box and
  // the handle move together.
  const [width, setWidth] = useState(160);
  return (
    <div className={styles.divided}>
      <div style={{ width }}>{width} px</div>
      <ResizeHandle label="Divider" offset={width} onChange={setWidth} />
    </div>
  );
}
