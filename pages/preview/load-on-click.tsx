import { type MouseEvent, type ReactNode, useState } from "react";
import { shownHost } from "#/base/foreign-text/shown-host";
import { foreignPlace } from "#/pages/client/own-address";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";

/** What the user has asked for stays when its place comes into sight again. */
const wanted = new Set<string>();

interface LoadOnClickProps {
  readonly address: string;
  readonly isPicture?: boolean;
  /** What stands there once it may load. */
  readonly children: ReactNode;
}

/**
 * A picture or another thing to look at whose address a text names. It can lead anywhere, and asking for it tells that
 * place whatever the writer put into the address, so it loads only when the user wants it.
 */
export function LoadOnClick({ address, isPicture = true, children }: LoadOnClickProps) {
  const t = useTranslate();
  const [, setWanted] = useState<string>();
  const place = foreignPlace(address);
  if (!place || wanted.has(address)) return children;

  function load(event: MouseEvent): void {
    event.preventDefault(); // it may stand in a link
    wanted.add(address);
    setWanted(address);
  }
  const host = shownHost(place);
  return (
    <Button
      small
      icon={isPicture ? "i-hugeicons:image-02" : "i-hugeicons:cloud-download"}
      title={address}
      onClick={load}
    >
      {isPicture ? t("chat.pictures.load", { host }) : t("chat.iframe.load", { hosts: host })}
    </Button>
  );
}
