import { type MouseEvent, type ReactNode, useState } from "react";
import { shownAddress } from "#/base/foreign-text/shown-address";
import { shownHost } from "#/base/foreign-text/shown-host";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { placeToAskFor, wantAddress } from "./wanted-addresses";

interface LoadOnClickProps {
  /** Of several, each waits for a click of its own. */
  readonly address: string | readonly string[];
  readonly isPicture?: boolean;
  /** And not a tool, or somebody who has sent the file. */
  readonly isFromText?: boolean;
  /** What stands there once it may load. */
  readonly children: ReactNode;
}

/** A picture or another thing to look at, or a button for it where it may not load by itself. */
export function LoadOnClick({ address, isPicture = true, isFromText = true, children }: LoadOnClickProps) {
  const t = useTranslate();
  const [, setWanted] = useState<string>();
  const waiting = [address].flat().find((each) => placeToAskFor(each, isFromText));
  const place = waiting && placeToAskFor(waiting, isFromText);
  if (!place) return children;

  function load(event: MouseEvent): void {
    event.preventDefault(); // it may stand in a link
    wantAddress(waiting!);
    setWanted(waiting);
  }
  const host = shownHost(place);
  return (
    <Button
      small
      icon={isPicture ? "i-hugeicons:image-02" : "i-hugeicons:cloud-download"}
      title={shownAddress(waiting!)}
      onClick={load}
    >
      {isPicture ? t("chat.pictures.load", { host }) : t("chat.iframe.load", { hosts: host })}
    </Button>
  );
}
