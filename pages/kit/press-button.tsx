import type { ComponentProps, MouseEvent } from "react";

export interface PressButtonProps extends ComponentProps<"button"> {
  /** It works: clicks do nothing, but the focus stays. */
  readonly busy?: boolean | undefined;
}

/** What all buttons of the kit are, before they get a look. */
export function PressButton({ busy = false, onClick, ...button }: PressButtonProps) {
  return (
    <button
      type="button"
      aria-busy={busy || undefined}
      aria-disabled={busy || undefined}
      {...button}
      onClick={busy ? refuse : onClick}
    />
  );
}

/** A form isn't sent either. */
function refuse(event: MouseEvent): void {
  event.preventDefault();
}
