/*
 * Draws the button that chooses a kind where the schema leaves it open, and hands the choice to
 * the store.
 */
import { kindOptions } from "#/pages/designer/handles/kind-options";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { kindRules } from "#/pages/flow/handles/kind-menu";
import { KindButton } from "./kind-button";
import type { ValueEditorProps } from "./value-editor";

/** Where anything may stand, people choose a kind, and then edit a value of it. */
export function OpenKindButton(props: ValueEditorProps & { readonly showsError: boolean }) {
  const { label, store, kind, disabled, showsError } = props;
  const words = useDesignerTexts();
  // The kind "any" counts as no choice yet: the button gets undefined, and the menu leaves "any"
  // out. Once another kind is chosen, "any" may be offered again.
  const isUnset = kind === "any";
  return (
    <KindButton
      label={label}
      kind={isUnset ? undefined : kind}
      options={kindOptions(words, (other) => kindRules.choice(other) && !(isUnset && other === "any"))}
      onChoose={(next) => store.chooseKind(next)}
      disabled={disabled}
      showsError={showsError}
    />
  );
}
