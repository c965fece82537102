/*
 * Hands the theme service down the tree. The context is undefined by default, so `useDarkMode`
 * throws outside a provider and doesn't guess a mode.
 */
import { createContext, useContext } from "react";
import type { ThemeService } from "#/pages/client/theme-service";
import { useValue } from "../use-value";

export const ThemeContext = createContext<ThemeService | undefined>(undefined);

export function useDarkMode(): boolean {
  const theme = useContext(ThemeContext);
  if (!theme) throw new Error("ThemeProvider not found");
  return useValue(theme.$.darkMode);
}
