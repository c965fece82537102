/*
 * Shows the user's applets as cards and ties together the ways to open, run, add and delete them.
 * The list, its loading state and the id of the open applet live in the applet service, while the
 * component itself holds only whether the block picker is open and which card the context menu was
 * opened on. Both are kept as ids and looked up in the current list at each render, so a deleted
 * applet drops out of the menu and the dialog by itself.
 */
import {
  type CSSProperties,
  type MouseEvent,
  useCallback,
  useDeferredValue,
  useEffect,
  useRef,
  useState,
} from "react";
import { Button } from "#/pages/kit/button";
import { confirmAction } from "#/pages/kit/confirmation";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { EmptyState } from "#/pages/kit/empty-state";
import { ListStatus } from "#/pages/kit/long-list/list-status";
import { useReport } from "#/pages/kit/use-report";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { AppletCard } from "./applet-card";
import { lookOf } from "./applet-look";
import { AppletMenu } from "./applet-menu";
import { appletServiceOf } from "./applet-service";
import type { AppletStore } from "./applet-store";
import { BlockPicker } from "./block-picker";
import { OpenApplet } from "./open-applet";
import { useQuickRun } from "./use-quick-run";
import styles from "./applets-page.module.css";

/**
 * The button for a new applet goes away at this count: it is there with 99 applets and gone with
 * 100.
 */
const mostApplets = 100;
/** As many as most windows show. The page opens with these, and the rest follow a moment later. */
const firstApplets = 40;

/** The blocks that the user keeps to run them again, each on a card. */
export function PageApplets() {
  const t = useTranslate();
  const service = appletServiceOf(useWebStore());
  const applets = useValue(service.$.applets$);
  const state = useValue(service.$.state$);
  // False in the first render and true in a deferred one right after. With 100 applets, 40 cards
  // are drawn first and the other 60 join without holding up the first paint.
  const isWhole = useDeferredValue(true, false);
  const openId = useValue(service.openId$);
  // Searches the whole list and not just the cards drawn so far. An id that is not in the list
  // opens nothing.
  const opened = applets.find(({ id }) => id === openId);
  const [isPicking, setPicking] = useState(false);
  const [pointedId, point] = useState<string>();
  const cards = useRef<HTMLDivElement>(null);
  const report = useReport();

  // Keeps its identity between renders, because `useQuickRun` depends on it and would otherwise
  // return a new function each time.
  const open = useCallback((applet: AppletStore) => service.openId$.set(applet.id), [service]);
  const quickRun = useQuickRun(open);

  useEffect(() => void service.load(), [service]);

  // Runs in the capture phase, before handlers further in. A click on an icon inside a card climbs
  // to the element with `data-applet`, while a click between the cards finds none and clears the
  // id, so the menu doesn't act on the card pointed at before.
  const pointAt = ({ target }: MouseEvent) =>
    point((target as Element).closest<HTMLElement>("[data-applet]")?.dataset["applet"]);

  // Serves both the menu and the open applet, so neither can delete without the question. The
  // service is called only from the confirmation's callback.
  function remove(applet: AppletStore): void {
    const question = {
      title: t("applets.delete"),
      object: t("applets.deleteConfirm", { name: lookOf(applet).title }),
      action: t("applets.delete"),
      danger: true,
    };
    void confirmAction(question, () => report(() => service.delete(applet.id)));
  }

  const create = () => setPicking(true);
  // `BlockPicker` is rendered even while `isPicking` is false, since a `packageId` in the address
  // opens it too. `OpenApplet` is keyed by id, so another applet gets a fresh dialog.
  return (
    <main className={styles.page}>
      <ContextMenu>
        <ContextMenuTrigger className={styles.area} onContextMenuCapture={pointAt}>
          {applets.length > 0 && (
            <div
              ref={cards}
              className={styles.cards}
              style={{ "--count": applets.length + 1 } as CSSProperties}
            >
              {applets.length < mostApplets && (
                <button
                  type="button"
                  className={styles.new}
                  aria-label={t("applets.newApplet")}
                  onClick={create}
                >
                  <i className="i-hugeicons:add-01" aria-hidden />
                </button>
              )}
              {(isWhole ? applets : applets.slice(0, firstApplets)).map((applet) => (
                <AppletCard key={applet.id} applet={applet} onOpen={open} onRun={quickRun} />
              ))}
            </div>
          )}
          <ListStatus
            source={{ state, reload: () => void service.load(), loadMore: () => {} }}
            isEmpty={applets.length === 0}
          >
            <EmptyState
              icon="i-hugeicons:dashboard-square-01"
              title={t("applets.none")}
              action={
                <Button variant="primary" icon="i-hugeicons:add-01" onClick={create}>
                  {t("applets.newApplet")}
                </Button>
              }
            >
              {t("applets.noneHint")}
            </EmptyState>
          </ListStatus>
        </ContextMenuTrigger>
        <AppletMenu
          service={service}
          pointed={applets.find(({ id }) => id === pointedId)}
          onDelete={(applet) => remove(applet)}
        />
      </ContextMenu>
      <BlockPicker service={service} isOpen={isPicking} onClose={() => setPicking(false)} />
      {opened && (
        <OpenApplet
          key={opened.id}
          applet={opened}
          findCard={() => cards.current?.querySelector(`[data-applet="${CSS.escape(opened.id)}"]`)}
          onDelete={() => remove(opened)}
          onClose={() => service.openId$.set(undefined)}
        />
      )}
    </main>
  );
}
