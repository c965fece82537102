/*
 * Shows one applet in a dialog that grows out of its card, with tabs for inputs, outputs and
 * settings. The applet's store holds the chosen tab, the run and the state of saving, and the
 * parts of the dialog read from it, so a change made elsewhere shows here at once. `Head` carries
 * the animation because it is mounted and unmounted with the dialog, and `UnsavedNote` appears
 * only while a save has failed.
 */
import { useEffectEvent, useLayoutEffect, useRef } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { noop } from "#/base/noop";
import { failureText } from "#/pages/client/failure-text";
import { makeBlockResourceName, parsePackageId } from "#/pages/flow/model/identifiers";
import { Button } from "#/pages/kit/button";
import { CopyButton } from "#/pages/kit/copy-button";
import { firstField } from "#/pages/kit/first-field";
import { IconButton } from "#/pages/kit/icon-button";
import { Modal, ModalTitle } from "#/pages/kit/modal";
import { Note } from "#/pages/kit/note";
import { Tabs } from "#/pages/kit/tabs";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { PackageIcon } from "#/pages/packages/package-icon";
import type { AppletData } from "./applet-data";
import { AppletInputs } from "./applet-inputs";
import { useAppletLook } from "./applet-look";
import { AppletOutputs } from "./applet-outputs";
import { AppletSettings } from "./applet-settings";
import type { AppletStore } from "./applet-store";
import { growFrom } from "./grow-from";
import styles from "./open-applet.module.css";

interface OpenAppletProps {
  readonly applet: AppletStore;
  /** The card out of which it grows. */
  readonly findCard: () => HTMLElement | null | undefined;
  /**
   * Only asks for the deletion: the page puts its question first.
   */
  readonly onDelete: () => void;
  readonly onClose: () => void;
}

/** An applet's card, grown over the others: its inputs, what its last run has brought, and its settings. */
export function OpenApplet({ applet, findCard, onDelete, onClose }: OpenAppletProps) {
  const t = useTranslate();
  const { title, icon } = useAppletLook(applet);
  const data = useValue(applet.$.data$);
  // Kept with the applet and not in the dialog, so a quick run can choose the inputs before it
  // opens the applet.
  const view = useValue(applet.view$);
  const content = useRef<HTMLDivElement>(null);
  const run = useValue(applet.run.state$);
  // The outputs tab is left out while there has been no run, unless it is the one in view: the
  // selected tab must be among those offered.
  const tabs = (["inputs", "outputs", "settings"] as const)
    .filter((each) => each !== "outputs" || run.kind !== "idle" || view === each)
    .map((value) => ({ value, label: t(`applets.route.${value}`) }));
  return (
    <Modal
      className={styles.applet}
      initialFocus={() => {
        // Looks only inside the current view, so the buttons in the head are passed over.
        const field = firstField(content.current);
        // It begins as small as its card: there, a field would come into sight without its label.
        field?.focus({ preventScroll: true });
        // False says that the focus has been set here already. With no field in the view, null
        // leaves the choice to the modal.
        return field ? false : null;
      }}
      finalFocus={() => findCard()?.querySelector("button") ?? false}
      onClose={onClose}
    >
      <Head data={data} title={title} icon={icon} findCard={findCard} onClose={onClose} />
      <UnsavedNote applet={applet} />
      <Tabs
        className={styles.views}
        label={title}
        value={view}
        tabs={tabs}
        onChange={(next) => applet.view$.set(next)}
      >
        <div ref={content} className={styles.view}>
          {view === "inputs" && <AppletInputs applet={applet} />}
          {view === "outputs" && <AppletOutputs applet={applet} />}
          {view === "settings" && <AppletSettings applet={applet} onDelete={onDelete} />}
        </div>
      </Tabs>
    </Modal>
  );
}

interface HeadProps extends Pick<OpenAppletProps, "findCard" | "onClose"> {
  readonly data: AppletData;
  readonly title: string;
  readonly icon: string | undefined;
}

/** As long as it is there, so is the open card: it grows out of the small one, and shrinks back into it. */
function Head({ data, title, icon, findCard, onClose }: HeadProps) {
  const { id, packageId, blockName } = data;
  const t = useTranslate();
  const head = useRef<HTMLDivElement>(null);
  // Reads the latest `findCard` without making it a dependency. The page passes a new function at
  // each render, and as a dependency it would replay the animation each time.
  const cardNow = useEffectEvent(findCard);
  // A layout effect runs before the browser paints, so the dialog is never seen at full size
  // first. Its cleanup runs before React takes the nodes out, while the dialog can still be
  // measured. With the card at 300, 200 and the dialog at 100, 50, the growth starts from an
  // offset of 200px, 150px and the card's size.
  useLayoutEffect(() => {
    // The element that grows is the direct parent, so wrapping `Head` in another element would
    // animate the wrapper instead.
    const popup = head.current!.parentElement!;
    growFrom(popup, cardNow()?.getBoundingClientRect());
    return () => {
      // Looked up again, since the card may have been redrawn or deleted in the meantime. Without
      // one, nothing shrinks.
      const card = cardNow();
      if (card) growFrom(card, popup.getBoundingClientRect());
    };
  }, []);
  return (
    <div ref={head} className={styles.head}>
      <PackageIcon src={icon} className={styles.picture} />
      <div className={styles.names}>
        <ModalTitle className={styles.title}>{title}</ModalTitle>
        {/* Whoever has passed an applet on may have called it anything. */}
        <code className={styles.id}>
          {shownLine(makeBlockResourceName(parsePackageId(packageId).packageName, blockName))}
        </code>
      </div>
      <code className={styles.id}>{id}</code>
      <CopyButton read={() => id} />
      <IconButton label={t("close")} icon="i-hugeicons:cancel-01" tooltip={false} onClick={onClose} />
    </div>
  );
}

/** What the user has changed stays here and is sent again, but they should know. */
function UnsavedNote({ applet: { saves } }: { readonly applet: AppletStore }) {
  const t = useTranslate();
  const state = useValue(saves.state$);
  // Pending and finished saves show nothing. The note goes away by itself once a retry changes the
  // state.
  if (state.kind !== "failed") return null;
  // `flush` rejects when the save fails again. The rejection is dropped here because the note
  // takes its error from `state$`.
  const retry = (
    <Button small onClick={() => void saves.flush().catch(noop)}>
      {t("retry")}
    </Button>
  );
  return (
    <Note tone="danger" title={t("applets.unsaved")} action={retry}>
      {failureText(state.error, t)}
    </Note>
  );
}
