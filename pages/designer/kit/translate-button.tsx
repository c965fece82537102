/*
 * Offers a menu that turns a plain text into a translatable one, or a popover with the
 * translations if the text already refers to a key. The content of the field decides between the
 * two: creating a key puts a reference there, which switches to the popover, and ending the
 * translation puts plain text back. The open state lives above both branches, so it survives the
 * switch.
 */
import clsx from "clsx";
import { useState } from "react";
import type { Writable } from "#/base/cell";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { translationKeyOf } from "#/pages/flow/model/translations/translation-tables";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { Popover, PopoverContent, PopoverTrigger } from "#/pages/kit/popover";
import { useValue } from "#/pages/kit/use-value";
import { MiniButton } from "./mini-button";
import { enableTranslation, removeTranslation, type TranslationEditing } from "./translation-editing";
import { TranslationPanel } from "./translation-panel";
import { useDesignerTexts } from "./use-designer-texts";
import { useTextChange } from "./use-text-change";
import look from "./designer-theme.module.css";
import styles from "./translate-button.module.css";

interface TranslateButtonProps {
  readonly editing: TranslationEditing;
  readonly text$: Writable<string | undefined>;
  readonly keyHint: string | undefined;
  readonly multiline: boolean | undefined;
}

/** Lets a text be translated, and shows its translations. It appears while somebody edits the text. */
export function TranslateButton({ editing, text$, keyHint, multiline }: TranslateButtonProps) {
  const words = useDesignerTexts();
  const change = useTextChange();
  const text = useValue(text$);
  const key = translationKeyOf(text);
  const [isOpen, setOpen] = useState(false);
  // Undefined while the key is untouched, and "" once the user has emptied it. The two must stay
  // distinct, because only the empty string ends the translation on closing.
  const [typedKey, setTypedKey] = useState<string>();
  const button = (
    <MiniButton
      label={words(key === undefined ? "l10n.createKey" : "l10n.openPanel")}
      icon="i-carbon:translate"
      className={clsx(styles.button, designerClasses.translateButton)}
    />
  );

  if (key === undefined) {
    return (
      <Menu modal={false}>
        <MenuTrigger render={button} />
        <MenuContent align="end" className={look.designer}>
          <MenuItem
            disabled={!text?.trim()}
            onClick={() =>
              change(() => {
                // Comes before opening: if it throws, as it does for a broken language file, the
                // panel isn't asked to open and the field keeps its text.
                enableTranslation(editing, text$, keyHint);
                setOpen(true);
              })
            }
          >
            {words("l10n.createKey")}
          </MenuItem>
        </MenuContent>
      </Menu>
    );
  }

  // The popover calls this for opening and closing alike.
  function changeOpen(isWanted: boolean): void {
    setOpen(isWanted);
    // An emptied key takes effect only here, since renameTranslation ignores an empty one. With
    // "%title%" in the field and "Title" on display, the field then holds "Title".
    if (!isWanted && typedKey === "") removeTranslation(editing, text$);
    // Forgets the draft both ways, so the panel next opens with the real key and an old "" can't
    // end a translation later.
    setTypedKey(undefined);
  }

  return (
    <Popover open={isOpen} onOpenChange={changeOpen}>
      <PopoverTrigger render={button} />
      <PopoverContent
        label={words("l10n.openPanel")}
        align="end"
        className={clsx(look.designer, styles.panel)}
      >
        <TranslationPanel
          editing={editing}
          text$={text$}
          translationKey={key}
          typedKey={typedKey}
          onTypeKey={setTypedKey}
          multiline={multiline}
        />
      </PopoverContent>
    </Popover>
  );
}
