import { useEffect, useState } from "react";
import type { Writable } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { LatestRequest } from "#/base/latest-request";
import { Button } from "#/pages/kit/button";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { InSteps } from "#/pages/kit/in-steps";
import { lazyView } from "#/pages/kit/lazy-module";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { CloudPackageInfoStore } from "../../data/agents/package-info-store";
import { IconTag } from "./icon-tag";
import styles from "./chat-tools-selector.module.css";

const ChatToolPicker = lazyView(async () => (await import("./chat-tool-picker")).ChatToolPicker);

interface ChatToolsSelectorProps {
  /** The names of the packages whose tools are chosen. */
  readonly tools$: Writable<readonly string[]>;
  readonly packages: CloudPackageInfoStore;
  /** Others can be looked for in the registry. */
  readonly canAdd?: boolean;
}

/** The tools of a conversation or an agent, each of which can be taken away. */
export function ChatToolsSelector({ tools$, packages, canAdd = false }: ChatToolsSelectorProps) {
  const t = useTranslate();
  const tools = useValue(tools$);
  const infos = usePackageInfos(tools, packages);
  const [isAdding, setAdding] = useState(false);
  if (tools.length === 0 && !canAdd) return null;
  return (
    <div className={styles.tools}>
      {canAdd && (
        <Button small icon="i-hugeicons:add-01" onClick={() => setAdding(true)}>
          {t("chatAgent.addTool")}
        </Button>
      )}
      {isAdding && <ChatToolPicker tools$={tools$} onClose={() => setAdding(false)} />}
      <InSteps
        items={tools}
        draw={(tool) => (
          <IconTag
            key={tool}
            icon={
              <DesignerIcon
                src={infos.get(tool)?.icon}
                fallback={<i className="i-hugeicons:package" aria-hidden />}
              />
            }
            name={shownNameOf(tool, infos.get(tool))}
            title={shownLine(tool)}
            onRemove={() => tools$.set(tools$.peek().filter((each) => each !== tool))}
          />
        )}
      />
    </div>
  );
}

interface PackageLook {
  readonly displayName: string;
  readonly icon: string;
  readonly owner?: { readonly role?: string | undefined } | undefined;
}

/** Any package may call itself as another does: its title alone is enough where its author is verified. */
function shownNameOf(tool: string, info: PackageLook | undefined): string {
  const isVerified = info?.owner?.role === "official" || info?.owner?.role === "trusted";
  return [!isVerified && tool, info?.displayName].filter(Boolean).join(" · ") || tool;
}

/** What the registry tells of packages. Until it does, and of those that it doesn't know, there is nothing. */
function usePackageInfos(
  names: readonly string[],
  packages: CloudPackageInfoStore,
): ReadonlyMap<string, PackageLook> {
  const language = useLanguage();
  const [infos, setInfos] = useState<ReadonlyMap<string, PackageLook>>(new Map());
  useEffect(() => {
    if (names.length === 0) return;
    const latest = new LatestRequest();
    latest
      .run(
        () => packages.getPackagesInfo(names, language),
        (found) => setInfos(new Map(found.map((info) => [info.name, info]))),
      )
      .catch((error: unknown) => console.warn("[ChatToolsSelector] packages could not be looked up", error));
    return () => latest.dispose();
  }, [names, packages, language]);
  return infos;
}
