import { ConfigProvider } from "antd";
import en from "antd/locale/en_US";
import zh from "antd/locale/zh_CN";
import { type ReactNode, useMemo } from "react";
import { useLanguage } from "../use-translate";
import { controlKitTheme } from "./control-kit-theme";
import { useDarkMode } from "./theme-context";

interface ThemeConfigProviderProps {
  motion?: boolean;
  children?: ReactNode;
}

/** Dresses the control kit in the theme and the language of the page. */
export function ThemeConfigProvider({ motion = false, children }: ThemeConfigProviderProps) {
  const darkMode = useDarkMode();
  const language = useLanguage();
  const theme = useMemo(() => controlKitTheme({ darkMode, motion }), [darkMode, motion]);
  return (
    <ConfigProvider
      theme={theme}
      locale={language.startsWith("zh") ? zh : en}
      button={{ autoInsertSpace: false }} // it would part the two characters of a Chinese label
    >
      {children}
    </ConfigProvider>
  );
}
