/*
 * Lists the values that gave way in an open project, each with its place, and closes by making the
 * project forget them. The list is derived from gaveWay$ by way of readLostValue, so it follows
 * the project, and the note vanishes as soon as nothing is left to tell.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import type { OpenProject } from "#/pages/flow/workspace/project/open-project";
import { CopyButton } from "#/pages/kit/copy-button";
import { IconButton } from "#/pages/kit/icon-button";
import { Note } from "#/pages/kit/note";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import designerTexts from "#/texts/source/tables/designer";
import { tableTranslate } from "#/texts/table-translate";
import { type LostValue, readLostValue } from "./lost-value";
import styles from "./lost-values-note.module.css";

/** Holds what was replaced where two have changed the same, until the user has no need of it. */
export function LostValuesNote({ open }: { readonly open: OpenProject }) {
  const t = useTranslate();
  const words = tableTranslate(designerTexts, useLanguage());
  const { project } = open;
  // The derived cell lives as long as project and words stay the same, so useValue need not
  // subscribe anew. Values for which readLostValue gives nothing become an empty list and drop out
  // of flatMap.
  const lost$ = useMemo(
    () => derive(() => project.gaveWay$.value.flatMap((value) => readLostValue(value, open, words) ?? [])),
    [open, project, words],
  );
  const lost = useValue(lost$);
  // Also the case when values did give way but none of them can be told in words.
  if (lost.length === 0) return null;
  return (
    <Note
      title={t("webIde.changedTwice")}
      action={
        <IconButton
          label={t("close")}
          icon="i-hugeicons:cancel-01"
          className={styles.close}
          onClick={() => project.forgetGaveWay()}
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

/**
 * An undefined value means there is no text to give back, so a sentence stands in its place.
 * Unreadable values are not quoted, but can still be copied.
 */
function LostValueRow({ lost: { place, value, isReadable } }: { readonly lost: LostValue }) {
  const t = useTranslate();
  return (
    <li>
      <span className={styles.place}>{place.join(" › ")}</span>
      {value === undefined ? (
        <span>{t("webIde.keptThoughDeleted")}</span>
      ) : (
        <>
          {isReadable && <q className={styles.value}>{value}</q>}
          <CopyButton read={() => value} />
        </>
      )}
    </li>
  );
}
