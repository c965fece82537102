import clsx from "clsx";
import { type ComponentProps, useState } from "react";
import type { User } from "#/pages/client/records/user";
import styles from "./user-avatar.module.css";

interface UserAvatarProps extends ComponentProps<"span"> {
  readonly user: User;
  /** In pixels. */
  readonly size?: number;
  /** Something waits for the user. */
  readonly dot?: boolean;
}

/** The picture of a user, or else their initials. Their name stands beside it, so screen readers pass it over. */
export function UserAvatar({ user, size = 28, dot = false, className, style, ...element }: UserAvatarProps) {
  const { url, nickname, username } = user;
  const [failedUrl, setFailedUrl] = useState("");
  const name = nickname || username;
  const initials = avatarInitials(name);
  return (
    <span
      data-slot="avatar"
      aria-hidden
      className={clsx(styles.avatar, className)}
      style={{ width: size, height: size, fontSize: size * 0.38, ...style }}
      {...element}
    >
      {url && url !== failedUrl ? (
        <img src={url} alt={name} draggable={false} onError={() => setFailedUrl(url)} />
      ) : (
        initials || <i className="i-hugeicons:user" />
      )}
      {dot && <span className={styles.dot} />}
    </span>
  );
}

/** Those of a name of several words; of any other, as a Chinese one, the first two characters. */
export function avatarInitials(name: string): string {
  const text = name.trim();
  const [, ...letters] = /^(\S)\S*\s+(\S)/u.exec(text) ?? /^(\S{0,2})/u.exec(text)!;
  return letters.join("").toUpperCase();
}
