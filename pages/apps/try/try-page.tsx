/*
 * Puts the package lists beside the chosen package and keeps the choice in the address: the path
 * names the package, the query its block and task. Choosing one in a list navigates, and the new
 * address then brings the new detail. The store, which belongs to the user and not to the page,
 * holds the tab and the lists. One effect asks it for the starred names, the other has it turn to
 * the tab where a package opened from elsewhere stands.
 */
import { useEffect, useMemo, useRef, useState } from "react";
import { useNavigate, useParams, useSearchParams } from "react-router";
import { storedSize } from "#/base/stored-size";
import { windowButtons } from "#/pages/client/desktop";
import { routes, tryPackagePath } from "#/pages/client/routes";
import { Button } from "#/pages/kit/button";
import { Drawer } from "#/pages/kit/drawer";
import { EmptyState } from "#/pages/kit/empty-state";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { ListAndDetail } from "#/pages/kit/list-and-detail";
import { DesktopAppTopBar } from "#/pages/kit/top-bar";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { TaskHistoryButton } from "./history/task-history-button";
import { TaskHistoryPanel } from "./history/task-history-panel";
import { PackageLists } from "./package-lists";
import { PackageView } from "./package-view";
import { SelectedPackageContext } from "./selected-package";
import { tryStoreOf } from "./try-store";
import styles from "./try-page.module.css";

const sideWidth$ = storedSize("kesh-try-side-width", { initial: 240, smallest: 120, largest: 500 });

/** Packages of the registry, whose blocks one can run on the cloud. The address names the package, the block and the task. */
export function PageTry() {
  const t = useTranslate();
  const store = tryStoreOf(useWebStore());
  const width = useValue(sideWidth$);
  const tab = useValue(store.tab$);
  const [isHistoryOpen, setIsHistoryOpen] = useState(false);
  const navigate = useNavigate();
  const { owner, packageName: name = "" } = useParams();
  // Owner "acme" and name "weather" give "acme/weather"; without an owner the name stands alone.
  // An empty string means that no package is chosen, and the code below relies on that.
  const packageName = owner ? `${owner}/${name}` : name;
  const [query, setQuery] = useSearchParams();
  // The store catches a failure of this request itself, so nothing has to wait for it here.
  useEffect(() => void store.ensureStarredPackageNames(), [store]);
  // The package last chosen in a list here. It is a ref because changing it should not render
  // anything.
  const chosen = useRef("");
  // Memoized because it is a context value: a new object on each render of the page would render
  // every reader of the context again.
  const selection = useMemo(() => {
    const select = (next: string) => {
      // Has to be set before navigating, since the effect below compares it with the new address.
      // After a click on "weather" both are equal and the tab stays. With a link it is still
      // empty, and when going back it names another package, so the store looks for the right tab.
      chosen.current = next;
      void navigate(tryPackagePath(next));
    };
    return { selected: packageName, select };
  }, [packageName, navigate]);
  useEffect(() => {
    // A link or a reload has opened it, and no list here.
    if (packageName && packageName !== chosen.current) void store.showListOf(packageName);
  }, [store, packageName]);
  // One button with one place at a time: the top bar if isInBar holds, otherwise a corner of the
  // detail, with or without a package.
  const history = <TaskHistoryButton isOpen={isHistoryOpen} onOpen={() => setIsHistoryOpen(true)} />;
  const closeHistory = () => setIsHistoryOpen(false);
  const layout = useLayoutOutletContext();
  // A narrow window may show the list alone.
  const isInBar = windowButtons === "left" || layout?.mobileSideNav;
  const showBlock = (blockName: string, taskId = "") => {
    // The object replaces the whole query. A block "tea" with task "7" gives both parameters;
    // without a task the spread of an empty string adds nothing, and a former taskId is gone from
    // the address.
    setQuery({ blockName, ...(taskId && { taskId }) });
  };
  // PackageView has the package name as its key, so another package mounts a new one and no local
  // state of the former carries over. The button to explore is offered only on the starred tab, as
  // the other one is already what it leads to.
  return (
    <DesktopAppTopBar title={t("try.title")} extra={isInBar && history}>
      <main className={styles.page}>
        <ListAndDetail
          label={t("try.title")}
          width={width}
          onResize={(next) => sideWidth$.set(next)}
          isDetailOpen={packageName !== ""}
          detailLabel={packageName}
          back={t("try.title")}
          onBack={() => void navigate(routes.try)}
          list={
            <SelectedPackageContext value={selection}>
              <PackageLists store={store} />
            </SelectedPackageContext>
          }
        >
          {packageName ? (
            <PackageView
              key={packageName}
              packageName={packageName}
              blockName={query.get("blockName") ?? ""}
              taskId={query.get("taskId") ?? ""}
              onShowBlock={showBlock}
              history={!isInBar && history}
            />
          ) : (
            <div className={styles.nothing}>
              <EmptyState
                icon="i-hugeicons:package"
                title={t("try.pickPackage")}
                action={
                  tab === "starred" && (
                    <Button onClick={() => store.tab$.set("explore")}>{t("try.explore")}</Button>
                  )
                }
              >
                {t("try.pickPackageHint", { mine: t("applets.mine") })}
              </EmptyState>
              {!isInBar && <div className={styles.corner}>{history}</div>}
            </div>
          )}
        </ListAndDetail>
      </main>
      <Drawer side="right" label={t("try.taskHistory")} open={isHistoryOpen} onClose={closeHistory}>
        <TaskHistoryPanel onClose={closeHistory} />
      </Drawer>
    </DesktopAppTopBar>
  );
}
