/*
 * Gathers the designer's specimens on one page, in a fixed order and inside a single DesignerRoot.
 */
import type { ReactNode } from "react";
import { DesignerRoot } from "../designer-root";
import { Choices } from "./choices";
import { QuickPicks } from "./quick-picks";
import { Rows } from "./rows";
import { TextFields } from "./text-fields";
import { TranslatedTexts } from "./translated-texts";
import { Values } from "./values";
import showcase from "#/pages/kit/showcase/showcase-page.module.css";

/** Every widget of the designer in every state, and what is made of them. */
export function DesignerSpecimens({ children }: { readonly children?: ReactNode }) {
  // The children come last but still inside the root, so specimens added by a caller stand in the
  // same surroundings as the ones here.
  return (
    <DesignerRoot className={showcase.specimens}>
      <TextFields />
      <Choices />
      <Values />
      <TranslatedTexts />
      <Rows />
      <QuickPicks />
      {children}
    </DesignerRoot>
  );
}
