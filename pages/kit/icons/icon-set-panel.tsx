/*
 * Shows one icon set with a search field, a random choice and, for sets without colours of their
 * own, a palette. The set is loaded by its name, and the text typed is searched in it a little
 * later, so that the field stays quick. What is found is cut to a limit before it reaches the
 * grid. A click in the grid and the random button both end in onChange, told apart by the shuffle
 * flag. The last colour chosen is shared by all panels through a module variable.
 */
import { useDeferredValue, useMemo, useState } from "react";
import { randomInt } from "#/base/random-int";
import type { IconSpec } from "#/pages/client/icon-spec";
import type iconPicker from "#/texts/source/tables/icon-picker";
import type { Translate } from "#/texts/translate";
import { IconButton } from "../icon-button";
import { LoadFailure } from "../load-failure";
import { useLoaded } from "../use-loaded";
import { IconGrid } from "./icon-grid";
import { iconLibrary } from "./icon-library";
import { searchIcons } from "./icon-search";
import styles from "./icon-set-panel.module.css";

export interface PickedIcon extends IconSpec {
  /** Left to chance. */
  readonly shuffle: boolean;
}

interface IconSetPanelProps {
  readonly t: Translate<typeof iconPicker>;
  readonly collection: string;
  readonly defaultColor?: string;
  readonly onChange: (icon: PickedIcon) => void;
}

const palette = [
  "currentColor",
  "#CC3E44",
  "#E37933",
  "#CBCB41",
  "#8DC149",
  "#7494A3",
  "#519ABA",
  "#A074C4",
  "#F55385",
  "#6D8086",
];

/** For the next picker. */
let lastColor = palette[0]!;

/** How many of the found icons are shown at first, and how many more each time. */
const foundAtFirst = 180;
const foundMore = 90;

/** All icons of one set, with a search and a choice of colours. */
export function IconSetPanel({ t, collection, defaultColor, onChange }: IconSetPanelProps) {
  const { value: set, error, retry } = useLoaded(iconLibrary.sets, collection);
  // Emojis have colours of their own.
  const isColourable = collection !== "twemoji";
  // Read only when the panel mounts: a later change of defaultColor has no effect on it.
  const [chosenColor, setColor] = useState(defaultColor ?? lastColor);
  // Emojis report the text's own colour. The chosen one stays in the state, and applies again if
  // this panel is then given a set that can be coloured.
  const color = isColourable ? chosenColor : palette[0]!;
  const [isPaletteOpen, setPaletteOpen] = useState(false);
  const [text, setText] = useState("");
  const [limit, setLimit] = useState(foundAtFirst);
  // Typing goes on while the icons are searched.
  const searched = useDeferredValue(text.trim());
  // Undefined means that nothing is searched, and the grid shows the whole set; an empty list
  // means that nothing was found. Text of blanks only is trimmed away and counts as no search.
  const found = useMemo(() => (set && searched ? searchIcons(set, searched) : undefined), [set, searched]);
  // With 400 found icons the limit goes 180, 270, 360, 450, and at 450 the button for more is
  // gone.
  const shown = useMemo(() => found?.slice(0, limit), [found, limit]);

  // Draws from all names of the set, even during a search. The colour is random too, but neither
  // the panel's colour nor the remembered one changes.
  const shuffle = (names: readonly string[]) =>
    onChange({
      collection,
      icon: names[randomInt(0, names.length - 1)]!,
      color: isColourable ? palette[randomInt(0, palette.length - 1)]! : color,
      shuffle: true,
    });

  return (
    <>
      <div className={styles.tools}>
        <input
          type="search"
          className={styles.search}
          placeholder={t("filter")}
          aria-label={t("filter")}
          value={text}
          autoFocus
          onChange={(event) => {
            setText(event.target.value);
            // Each new text begins with the short list again, however far the last one was opened.
            setLimit(foundAtFirst);
          }}
        />
        <IconButton
          label={t("random")}
          icon="i-hugeicons:shuffle"
          tooltip={false}
          disabled={!set}
          onClick={() => set && shuffle(set.names)}
        />
        {isColourable && (
          <IconButton
            label={t("color")}
            icon="i-hugeicons:paint-board"
            tooltip={false}
            aria-expanded={isPaletteOpen}
            style={{ color }}
            onClick={() => setPaletteOpen(!isPaletteOpen)}
          />
        )}
      </div>
      {isColourable && isPaletteOpen && (
        <div className={styles.palette} role="group" aria-label={t("color")}>
          {palette.map((each) => (
            <button
              key={each}
              type="button"
              className={styles.swatch}
              style={{ color: each }}
              aria-label={each}
              aria-pressed={each === color}
              onClick={() => {
                // The variable serves panels that mount later without a defaultColor; the state
                // redraws this one.
                lastColor = each;
                setColor(each);
              }}
            />
          ))}
        </div>
      )}
      {set ? (
        <IconGrid
          key={`${collection} ${searched}`} // which begins at its top
          collection={collection}
          set={set}
          found={shown}
          color={color}
          onChoose={(icon) => onChange({ collection, icon, color, shuffle: false })}
        />
      ) : error !== undefined ? (
        <LoadFailure error={error} onRetry={retry} />
      ) : (
        <p className={styles.loading} role="status">
          <i className="i-hugeicons:loading-03 is-spinning" aria-hidden /> {t("loading")}
        </p>
      )}
      {found && found.length > limit && (
        <button type="button" className={styles.more} onClick={() => setLimit(limit + foundMore)}>
          {t("more")}
        </button>
      )}
    </>
  );
}
