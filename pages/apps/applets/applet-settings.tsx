/*
 * Shows the form for an applet's icon, title and description, and buttons to delete or copy it.
 * Edits gather in a draft on the store and are laid over the saved data for display; submitting
 * passes the draft to the applet, which shows and saves it.
 */
import type { FormEvent } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { formatIconSpec } from "#/pages/client/icon-spec";
import { Button } from "#/pages/kit/button";
import { Field } from "#/pages/kit/fields/field";
import { IconPickerPopover } from "#/pages/kit/icons/icon-picker-popover";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageIcon } from "#/pages/packages/package-icon";
import { LongTextArea, LongTextInput } from "#/pages/preview/code/long-text-area";
import { toAppletClipboard } from "./applet-data";
import type { AppletStore } from "./applet-store";
import styles from "./open-applet.module.css";

interface AppletSettingsProps {
  readonly applet: AppletStore;
  readonly onDelete: () => void;
}

/** What the user calls an applet, and by which icon they know it. */
export function AppletSettings({ applet, onDelete }: AppletSettingsProps) {
  const t = useTranslate();
  const copy = useCopy();
  const data = useValue(applet.$.data$);
  const state = useValue(applet.$.block$);
  // Until the block is known, the form has no icon or placeholders to fall back on.
  const block = state.kind === "known" ? state.block : undefined;
  // The draft lives in the store rather than in this component, so it outlasts the form being
  // closed.
  const changes = useValue(applet.settings$);
  // Replaces the whole draft, so each field has to spread the earlier changes into its own.
  const setChanges = (next: typeof changes) => applet.settings$.set(next);
  // The draft wins over the data, even when it is empty: a title cleared to "" stays cleared and
  // lets the block's title show as placeholder.
  const { icon, title = "", description = "" } = { ...data, ...changes };

  function submit(event: FormEvent): void {
    // Keeps the browser from sending the form and loading the page anew.
    event.preventDefault();
    applet.change(changes);
    // An emptied draft disables the submit button, and no longer counts as writing, which would
    // keep a run that goes on from elsewhere from turning the card to its outputs.
    setChanges({});
    applet.view$.set("inputs");
  }

  return (
    <form className={styles.form} onSubmit={submit}>
      <Field label={t("applets.settings.icon")}>
        <IconPickerPopover onChange={(next) => setChanges({ ...changes, icon: formatIconSpec(next) })}>
          <button type="button" className={styles.icon} aria-label={t("applets.settings.icon")}>
            <PackageIcon src={icon || block?.icon} />
          </button>
        </IconPickerPopover>
      </Field>
      <Field label={t("applets.settings.title")}>
        <LongTextInput
          value={title}
          placeholder={shownLine(block?.title ?? "")}
          onChange={(next) => setChanges({ ...changes, title: next })}
        />
      </Field>
      <Field label={t("applets.settings.description")}>
        <LongTextArea
          rows={5}
          value={description}
          placeholder={shownLine(block?.description ?? "")}
          onChange={(next) => setChanges({ ...changes, description: next })}
        />
      </Field>
      <footer className={styles.actions}>
        <Button danger onClick={onDelete}>
          {t("applets.delete")}
        </Button>
        <Button onClick={() => void copy(toAppletClipboard(data))}>{t("copy")}</Button>
        <Button type="submit" variant="primary" disabled={Object.keys(changes).length === 0}>
          {t("submit")}
        </Button>
      </footer>
    </form>
  );
}
