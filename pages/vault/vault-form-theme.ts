import type { ThemeConfig } from "antd";

/** The control kit's look in the vault's forms, which lay out their own dense rows. @public */
export function vaultFormTheme(dark: boolean): ThemeConfig {
  return {
    components: {
      Button: { borderRadius: 2, borderRadiusLG: 2 },
      Input: {
        controlHeight: 28,
        controlHeightLG: 28,
        borderRadius: 2,
        borderRadiusLG: 2,
        colorBorder: "transparent",
        paddingInline: 4,
        inputFontSize: 13,
        colorText: "var(--text-1)",
        colorBgContainer: dark ? "var(--fill-2)" : "var(--fill-4)",
      },
      Form: { controlHeight: 0, itemMarginBottom: 0 },
    },
  };
}
