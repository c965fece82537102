/*
 * Draws a swatch for each of the listed CSS variables, so that a swatch follows whatever value the
 * variable has where it stands.
 */
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

/**
 * The first row is built from its endings: "window" becomes `--fill-window`, and its caption,
 * without the two dashes, "fill-window". The first name of a row is also its React key, so no two
 * rows may begin alike.
 */
const colours = [
  ["window", "1", "2", "3", "4", "5", "6", "7"].map((name) => `--fill-${name}`),
  ["--text-1", "--text-2", "--text-3", "--text-4"],
  ["--brand-highlight", "--brand-strong", "--brand-text", "--success", "--warning", "--danger"],
];

export function Colours() {
  return (
    <Specimen title="Colours">
      {colours.map((row) => (
        <div key={row[0]} className={styles.colours}>
          {row.map((name) => (
            <div key={name} className={styles.colour}>
              <div style={{ background: `var(${name})` }} />
              {name.slice(2)}
            </div>
          ))}
        </div>
      ))}
    </Specimen>
  );
}
