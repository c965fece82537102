import { theme as kitTheme, type ThemeConfig } from "antd";

interface ThemeChoice {
  readonly darkMode: boolean;
  readonly motion: boolean;
}

/** The control kit's look. Colours that both themes share a name for come from the stylesheet's variables. */
export function controlKitTheme({ darkMode, motion }: ThemeChoice): ThemeConfig {
  return {
    algorithm: darkMode ? kitTheme.darkAlgorithm : kitTheme.defaultAlgorithm,
    cssVar: { key: "zavik" },
    hashed: false,
    token: {
      colorBgLayout: darkMode ? "#161B22" : "#ecf0f7",
      colorBgContainer: darkMode ? "#1c222b" : "#ffffff",
      colorPrimary: "#7d7fe9",
      colorText: darkMode ? "#e9ecf2" : "#1a2030",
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
      Modal: { contentBg: "var(--fill-1)", headerBg: "var(--fill-1)", titleColor: "var(--text-1)" },
      Dropdown: {
        fontSize: 13,
        colorBgElevated: darkMode ? "var(--fill-3)" : "var(--fill-1)",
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
      Message: { contentBg: "var(--inverted-fill)", colorText: "var(--inverted-text)" },
    },
  };
}
