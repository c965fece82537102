import clsx from "clsx";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";

const ownIcons = {
  package: "i-hugeicons:package",
  task: "i-codicon:symbol-method",
  subflow: "i-carbon:3d-curve-auto-colon",
};

interface PackageIconProps {
  readonly src: string | undefined;
  /** Of what: a package, or one of its blocks. */
  readonly kind?: keyof typeof ownIcons;
  readonly className?: string | undefined;
}

/** The icon of a package or a block; that of its kind where it has none of its own. */
export function PackageIcon({ src = "", kind = "package", className }: PackageIconProps) {
  return (
    <DesignerIcon
      src={src}
      className={className}
      fallback={<i className={clsx(ownIcons[kind], className)} aria-hidden />}
    />
  );
}
