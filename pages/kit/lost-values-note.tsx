import { shownLine } from "#/base/foreign-text/shown-line";
import { CopyButton } from "./copy-button";
import { IconButton } from "./icon-button";
import { Note } from "./note";
import { useTranslate } from "./use-translate";
import styles from "./lost-values-note.module.css";

/** A value that was replaced, as people are told of it. */
export interface LostValue {
  /** What leads to where it stood, in words of the interface. */
  readonly place: readonly string[];
  /** Nothing where something that had been deleted is back. */
  readonly value: string | undefined;
  /** People would read it, and not only copy it. */
  readonly isReadable: boolean;
}

interface LostValuesNoteProps {
  readonly lost: readonly LostValue[];
  /** The user has no need of them any more. */
  readonly onClose: () => void;
}

/** Holds what was replaced where two have changed the same. */
export function LostValuesNote({ lost, onClose }: LostValuesNoteProps) {
  const t = useTranslate();
  return (
    <Note
      title={t("changedTwice")}
      action={
        <IconButton
          label={t("close")}
          icon="i-hugeicons:cancel-01"
          className={styles.close}
          onClick={onClose}
        />
      }
    >
      <ul className={styles.values}>
        {lost.map((value, index) => (
          <LostValueRow key={index} lost={value} />
        ))}
      </ul>
    </Note>
  );
}

function LostValueRow({ lost: { place, value, isReadable } }: { readonly lost: LostValue }) {
  const t = useTranslate();
  return (
    <li>
      {place.length > 0 && <span className={styles.place}>{shownLine(place.join(" › "))}</span>}
      {value === undefined ? (
        <span>{t("keptThoughDeleted")}</span>
      ) : (
        <>
          {isReadable && <q className={styles.value}>{shownLine(value)}</q>}
          <CopyButton read={() => value} />
        </>
      )}
    </li>
  );
}
