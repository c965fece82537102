/*
 * Turns two switches, dark mode and motion, into the configuration that antd's `ConfigProvider`
 * takes. The mode picks the algorithm together with the hex colours from which it works out
 * further shades. Colours given as `var(...)` are resolved by the browser, so they follow the
 * stylesheet without a new configuration. Nothing is kept between calls: each builds a new object,
 * so a caller that needs a stable theme has to memoize it by both switches.
 */
import { theme as kitTheme, type ThemeConfig } from "antd";

interface ThemeChoice {
  readonly darkMode: boolean;
  readonly motion: boolean;
}

/** Those from which the kit works out others, so that they can't be the stylesheet's variables. */
const light = {
  colorBgLayout: "#ecf0f7",
  colorBgContainer: "#ffffff",
  colorText: "#1a2030",
  colorLink: "#5153bf",
  colorSuccess: "#177a4c",
  colorWarning: "#d98a1a",
  colorError: "#c3353f",
};
/**
 * The spread takes one set as a whole. A key that stands in only one, as `colorBgElevated` does
 * here, is left to the algorithm in the other mode and isn't borrowed from this set.
 */
const dark = {
  colorBgLayout: "#161B22",
  colorBgContainer: "#171a1f",
  colorBgElevated: "#1f242b",
  colorText: "#e9ecf2",
  colorLink: "#a9abf5",
  colorSuccess: "#5cc592",
  colorWarning: "#e3a951",
  colorError: "#e5626c",
};

/** The control kit's look. */
export function controlKitTheme({ darkMode, motion }: ThemeChoice): ThemeConfig {
  // The tokens named after the spread win over a key of the same name in `light` or `dark`. A
  // block under `components` then overrides them for that control alone: a Button's `colorPrimary`
  // is `var(--brand-strong)`, while controls without such an entry keep #7d7fe9.
  return {
    algorithm: darkMode ? kitTheme.darkAlgorithm : kitTheme.defaultAlgorithm,
    cssVar: { key: "zavik" },
    hashed: false,
    token: {
      ...(darkMode ? dark : light),
      colorPrimary: "#7d7fe9",
      colorInfo: "#7d7fe9",
      colorTextPlaceholder: "var(--text-4)",
      colorTextDisabled: "var(--text-4)",
      colorBgContainerDisabled: "var(--fill-3)",
      colorBorder: "var(--fill-5)",
      sizeUnit: 4,
      motion,
      borderRadius: 8,
      fontSize: 13,
      fontFamily: "var(--font-ui)",
      controlHeight: 34,
    },
    components: {
      // White on the brand colour itself is too faint to read.
      Button: {
        colorPrimary: "var(--brand-strong)",
        colorPrimaryHover: "var(--brand-highlight)",
        colorPrimaryActive: "var(--brand-strong)",
        primaryShadow: "none",
        defaultShadow: "none",
        dangerShadow: "none",
        fontWeight: 500,
      },
      Table: {
        fontSize: 13,
        headerBg: "transparent",
        headerColor: "var(--text-3)",
        headerSplitColor: "transparent",
        rowHoverBg: "var(--fill-3)",
        borderColor: "var(--fill-5)",
        colorBgContainer: "transparent",
      },
      Menu: {
        fontSize: 13,
        itemHeight: 36,
        itemColor: "var(--text-2)",
        itemSelectedBg: "var(--menu-item-selected-bg)",
        itemSelectedColor: "var(--text-1)",
        itemHoverBg: "var(--menu-item-hover-bg)",
        itemActiveBg: "var(--menu-item-selected-bg)",
        collapsedWidth: 64,
        collapsedIconSize: 20,
        activeBarBorderWidth: 0,
      },
      Modal: { contentBg: "var(--fill-raised)", headerBg: "var(--fill-raised)", titleColor: "var(--text-1)" },
      Dropdown: {
        fontSize: 13,
        colorBgElevated: "var(--fill-raised)",
        boxShadowSecondary: "var(--shadow-popup)",
        controlItemBgHover: "var(--menu-item-selected-bg)",
      },
      Form: { fontSize: 13, labelColor: "var(--text-2)", itemMarginBottom: 16 },
      Slider: {
        railBg: "var(--fill-4)",
        railHoverBg: "var(--fill-5)",
        trackBg: "var(--brand-highlight)",
        trackHoverBg: "var(--brand-highlight)",
        handleColor: "var(--brand-highlight)",
      },
      Message: { contentBg: "var(--inverted-fill)", colorTextHeading: "var(--inverted-text)" },
    },
  };
}
