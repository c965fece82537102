import { shownLine } from "#/base/foreign-text/shown-line";
import styles from "./file-name.module.css";

/** The last characters, with the kind of the file, tell one from another: "Sales of a… -05.csv". */
const ending = /(?<!\u200D)(?![\u200D\p{M}\p{EMod}]).{0,3}(?:\.\w{1,5})?$/u; // never within an emoji

/** Words that are read from the right would lose their order where they are cut. */
const fromRight = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/;
const kind = /\.\w{1,5}$/;

/** The name of a file on one line. Where there is too little room for it the middle goes, and the ending stays. */
export function FileName(file: { readonly name: string }) {
  const name = shownLine(file.name);
  const end = (fromRight.test(name) ? kind : ending).exec(name)?.[0] ?? "";
  return (
    <span className={styles.name} title={name}>
      {/* To be heard, copied and found as one word. */}
      <span className={styles.whole}>{name}</span>
      <span className={styles.start} aria-hidden>
        {name.slice(0, name.length - end.length)}
      </span>
      <span aria-hidden>{end}</span>
    </span>
  );
}
