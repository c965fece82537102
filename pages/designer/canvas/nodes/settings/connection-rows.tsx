/*
 * Offers buttons that open the connection page of a provider in a new tab. No provider gives no
 * row, and one gives a single row with its button. Several are folded into a row that lists their
 * names and opens to one row for each.
 */
import { useState } from "react";
import { connectionUrl } from "#/pages/client/connection-url";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { SettingsRow } from "./settings-row";

/** Leads to where people connect the outside services that a block works with. */
export function ConnectionRows({ providers }: { readonly providers: readonly string[] }) {
  const words = useDesignerTexts();
  const [isOpen, setOpen] = useState(false);
  const label = words("blockEditor.manageConnection");
  // The text is passed in because it depends on the place: a lone button has to name its provider,
  // while in the opened list the row's label does so already.
  const link = (provider: string, text: string) => (
    <DesignerButton
      prefix={<i className="i-codicon:debug-connected" aria-hidden />}
      onClick={() => openInNewTab(connectionUrl(provider))}
    >
      {text}
    </DesignerButton>
  );
  // This return has to stay below the hooks, as the list may be empty on one render and filled on
  // the next.
  const [first] = providers;
  if (first === undefined) return null;
  if (providers.length === 1) {
    const text = words("blockEditor.manageProviderConnection", { provider: first });
    return <SettingsRow isLast label={label} value={link(first, text)} />;
  }
  const names = providers.join(", ");
  return (
    <>
      <SettingsRow
        isLast
        label={label}
        expanded={isOpen}
        onExpandedChange={setOpen}
        value={
          <DesignerButton title={names} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
            {names}
          </DesignerButton>
        }
      />
      {isOpen &&
        providers.map((provider, index) => (
          <SettingsRow
            key={provider}
            level="  "
            isLast={index === providers.length - 1}
            label={provider}
            value={link(provider, label)}
          />
        ))}
    </>
  );
}
