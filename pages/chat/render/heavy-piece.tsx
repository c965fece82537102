import { createContext, type ReactNode, use, useRef, useState } from "react";
import { useWasSeenAtOnce } from "#/pages/kit/use-was-seen";
import styles from "./message-row.module.css";

/** How much a message draws at once, counted in files: each may be a film with a player of its own. */
const mostAtOnce = 20;

/** What a message has room for, whichever pieces come first. */
class Room {
  #left = mostAtOnce;

  take(weight: number): boolean {
    const hasRoom = this.#left >= weight;
    if (hasRoom) this.#left -= weight;
    return hasRoom;
  }
}

const RoomContext = createContext<Room | undefined>(undefined);

/** Stands around a message, whose heavy pieces share the room. */
export function HeavyPieces({ children }: { readonly children: ReactNode }) {
  const [room] = useState(() => new Room());
  return <RoomContext value={room}>{children}</RoomContext>;
}

/** Tells a heavy piece whether the message has room for it. It weighs as much as so many files. */
export function useRoom(weight: number): boolean {
  const room = use(RoomContext);
  const [hasRoom] = useState(() => !room || room.take(weight));
  return hasRoom;
}

interface HeavyPieceProps {
  readonly weight?: number;
  /** How high it probably is. */
  readonly lines: number;
  readonly children: ReactNode;
}

/** A piece of a message that may take long to draw. Those that the message has no room for are drawn when one comes near. */
export function HeavyPiece({ weight = 1, lines, children }: HeavyPieceProps) {
  const hasRoom = useRoom(weight);
  const place = useRef<HTMLDivElement>(null);
  const isDrawn = useWasSeenAtOnce(place, !hasRoom);
  if (hasRoom) return children;
  const height = `${lines}lh`;
  return (
    <div
      ref={place}
      className={styles.step}
      style={{ containIntrinsicHeight: `auto ${height}`, height: isDrawn ? undefined : height }}
    >
      {isDrawn && children}
    </div>
  );
}
