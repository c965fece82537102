import type { CSSProperties } from "react";

/** The look of controls in the vault's forms, which lay out their own dense rows: a style for what is around them. @public */
export function vaultFormTheme(dark: boolean): CSSProperties {
  const variables = {
    "--control-height": "28px",
    "--control-radius": "2px",
    "--control-line": "transparent",
    "--control-space": "4px",
    "--control-text": dark ? "#f0f6fc" : "#252a2e",
    "--control-fill": dark ? "#212830" : "#e6eaef",
  };
  return variables as CSSProperties;
}
