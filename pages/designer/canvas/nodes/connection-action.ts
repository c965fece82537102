/*
 * Builds the node action that opens the connection pages of the providers a block uses, each in a
 * new tab. One provider gives a plain button, several give a button with a choice for each.
 */
import { connectionUrl } from "#/pages/client/connection-url";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { connectionsOf } from "#/pages/designer/core/block-connections";
import type { DesignerTranslate } from "#/pages/designer/core/designer-texts";
import type { NodeAction } from "./node-actions";

const iconOf = (isConnected: boolean) =>
  isConnected ? "i-codicon:debug-connected" : "i-codicon:debug-disconnect";

/** Leads to the outside services that a block works with, and tells whether all of them are connected. */
export function connectionAction(
  words: DesignerTranslate,
  connections: ReturnType<typeof connectionsOf>,
): NodeAction | undefined {
  const [first] = connections;
  // A block without providers gets no action, so callers must cope with undefined.
  if (!first) return undefined;
  // One missing connection is enough for the disconnected icon: with two of three connected, the
  // button shows it, while each choice below keeps its own.
  const icon = iconOf(connections.every(([, isConnected]) => isConnected));
  const key = "$connectionStatus";
  const open = (provider: string) => () => openInNewTab(connectionUrl(provider));
  if (connections.length === 1) {
    const [provider] = first;
    return {
      key,
      icon,
      label: words("blockEditor.manageProviderConnection", { provider }),
      onClick: open(provider),
    };
  }
  // The provider is part of the key, so each may occur only once in the list.
  const choices = connections.map(([provider, isConnected]) => ({
    key: `$openConnection:${provider}`,
    label: provider,
    icon: iconOf(isConnected),
    onClick: open(provider),
  }));
  return { key, icon, label: words("blockEditor.manageConnection"), choices };
}
