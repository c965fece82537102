import clsx from "clsx";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";

interface PackageIconProps {
  readonly src: string | undefined;
  readonly className?: string | undefined;
}

/** The icon of a package or a block; that of any package where it has none of its own. */
export function PackageIcon({ src = "", className }: PackageIconProps) {
  return (
    <DesignerIcon
      src={src}
      className={className}
      fallback={<i className={clsx("i-hugeicons:package", className)} aria-hidden />}
    />
  );
}
