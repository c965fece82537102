/*
 * Draws one block of a registry package: heading, connector button, inputs and outputs, slots and
 * description. `BlockDetail` hands the raw lists down; `Handles` and `Slots` each filter their own
 * and draw nothing, not even a heading, when nothing is left. What remains goes through `InSteps`,
 * so that a very long list isn't drawn in one go.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { connectionUrl } from "#/pages/client/connection-url";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { type HandleGroup, isHandleGroup, type OutputHandleDef } from "#/pages/flow/model/handle-definition";
import { factsOf, widgetKindOf } from "#/pages/flow/model/widget-kind";
import type { RegistryPackageInfo } from "#/pages/flow/workspace/registry/package-info-cache";
import { Button } from "#/pages/kit/button";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { AuthorMarkdown } from "#/pages/preview/markdown/author-markdown";
import { TextLines } from "#/pages/preview/plain-text";
import { PackageIcon } from "./package-icon";
import styles from "./package-detail.module.css";

type RegistryBlock = RegistryPackageInfo["blocks"][number];

/** What a block does, what it takes and what it gives. */
export function BlockDetail({ block }: { readonly block: RegistryBlock }) {
  const t = useTranslate();
  const { title, blockName, blockResourceName, description, icon, packageName } = block;
  const [, provider] = /^@connector\/([\w-]+)$/.exec(packageName.toLowerCase()) ?? [];
  return (
    <article className={styles.detail}>
      <header className={styles.head}>
        <PackageIcon src={icon} className={styles.icon} />
        <div>
          <h3>{title || shownLine(blockName)}</h3>
          <span className={styles.about}>{shownLine(blockResourceName)}</span>
        </div>
      </header>
      {provider && (
        <Button icon="i-hugeicons:link-square-02" onClick={() => openInNewTab(connectionUrl(provider))}>
          {t("blockDoc.manageConnector", { provider })}
        </Button>
      )}
      <Handles title={t("blockDoc.inputs")} handles={block.inputHandleDefs} />
      <Handles title={t("blockDoc.outputs")} handles={block.outputHandleDefs} />
      <Slots nodes={block.nodes} />
      <h4>{t("blockDoc.description")}</h4>
      {description ? <AuthorMarkdown content={description} /> : t("blockDoc.noDescription")}
    </article>
  );
}

interface HandlesProps {
  readonly title: string;
  readonly handles: readonly (OutputHandleDef | HandleGroup)[] | undefined;
}

function Handles({ title, handles = [] }: HandlesProps) {
  // Groups are dropped, and the type guard narrows the rest, so that `draw` may read `handle` and
  // `json_schema`. A block without such a list counts as one with an empty list.
  const shown = handles.filter((each): each is OutputHandleDef => !isHandleGroup(each));
  if (shown.length === 0) return null;
  return (
    <>
      <h4>{title}</h4>
      <ul className={styles.handles}>
        <InSteps
          items={shown}
          draw={({ handle, description, json_schema: schema }) => {
            // Needed only where the author has described nothing: the icon and name of the widget
            // kind then stand in for the description.
            const kind = widgetKindOf(schema);
            return (
              <li key={handle}>
                <code>{shownLine(handle)}</code>
                {description ? (
                  <TextLines text={description} />
                ) : (
                  <span className={styles.about}>
                    <i className={factsOf(kind).icon} aria-hidden />
                    {kind}
                  </span>
                )}
              </li>
            );
          }}
        />
      </ul>
    </>
  );
}

function Slots({ nodes = [] }: Pick<RegistryBlock, "nodes">) {
  const t = useTranslate();
  // Of the block's nodes only the slots are of interest here. A block that has other nodes but no
  // slot gets no section at all.
  const slots = nodes.filter(({ type }) => type === "slot_node");
  if (slots.length === 0) return null;
  return (
    <>
      <h4>{t("blockDoc.slots")}</h4>
      <ul className={styles.handles}>
        <InSteps
          items={slots}
          draw={({ nodeId, title, description }) => (
            <li key={nodeId}>
              <i className="i-qlementine-icons:empty-slot-16" aria-hidden />
              {title || shownLine(nodeId)}
              <span className={styles.about}>
                <TextLines text={description || t("blockDoc.noDescription")} />
              </span>
            </li>
          )}
        />
      </ul>
    </>
  );
}
