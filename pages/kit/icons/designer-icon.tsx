import clsx from "clsx";
import { type ReactNode, useState } from "react";
import { parseIconSpec } from "#/pages/client/icon-spec";
import { IconifyIcon } from "./iconify-icon";
import styles from "./designer-icon.module.css";

interface DesignerIconProps {
  /** An icon spec, one emoji, or the address of a picture. */
  readonly src?: string;
  readonly className?: string;
  /** What stands there without an icon, and in place of one that can't be had. */
  readonly fallback?: ReactNode;
}

/** Whatever users and packages name as their icon. */
export function DesignerIcon({ src, className, fallback = null }: DesignerIconProps) {
  const [failed, setFailed] = useState<string>();
  if (!src || src === failed) return fallback;
  const fail = () => setFailed(src);
  const spec = parseIconSpec(src);
  if (spec) return <IconifyIcon {...spec} className={className} onError={fail} />;
  if (isSingleEmoji(src)) return <i className={clsx(styles.icon, styles.emoji, className)}>{src}</i>;
  return <img className={clsx(styles.icon, styles.picture, className)} src={src} alt="" onError={fail} />;
}

/** The second form is for older signs, such as a sun, that are text or emoji as one likes. */
const singleEmoji = new RegExp(String.raw`^(\p{RGI_Emoji}|\p{Extended_Pictographic})$`, "v");

const isSingleEmoji = (text: string): boolean => singleEmoji.test(text);
