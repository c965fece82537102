import { createContext, type MouseEvent, type ReactNode, use, useState } from "react";
import { shownAddress } from "#/base/foreign-text/shown-address";
import { shownHost } from "#/base/foreign-text/shown-host";
import { nearbyPlace } from "#/pages/client/own-address";
import { unhurried } from "#/pages/client/unhurried";
import { Button } from "#/pages/kit/button";
import { useTranslate } from "#/pages/kit/use-translate";
import { placeToAskFor, wantAddress } from "./wanted-addresses";
import styles from "./load-on-click.module.css";

/** The hosts whose pictures the user wants to see, where an address can't tell them anything but that. */
const WantedHosts = createContext<{ hosts: readonly string[]; want: (host: string) => void } | undefined>(
  undefined,
);

/** A text that was written before anybody read it: with one picture come all others from the same host. */
export function PublishedText({ children }: { readonly children: ReactNode }) {
  const [hosts, setHosts] = useState<readonly string[]>([]);
  return <WantedHosts value={{ hosts, want: (host) => setHosts([...hosts, host]) }}>{children}</WantedHosts>;
}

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
  const published = use(WantedHosts);
  const placeOf = (each: string) => {
    const place = placeToAskFor(each, isFromText);
    const isWanted = place && published?.hosts.includes(place.host) && !nearbyPlace(each);
    return isWanted ? undefined : place;
  };
  const waiting = [address].flat().find(placeOf);
  const place = waiting && placeOf(waiting);
  if (!place) return children;

  const load = (event: MouseEvent) => {
    event.preventDefault(); // it may stand in a link
    wantAddress(waiting);
    setWanted(waiting);
    published?.want(place.host);
  };
  const host = shownHost(place);
  return (
    <Button
      ref={unhurried}
      small
      className={styles.offer}
      icon={isPicture ? "i-hugeicons:image-02" : "i-hugeicons:cloud-download"}
      title={shownAddress(waiting)}
      onClick={load}
    >
      {isPicture ? t("chat.pictures.load", { host }) : t("chat.iframe.load", { hosts: host })}
    </Button>
  );
}
