/*
 * Plays one sound with its own controls and, where the page may read the sound, a moving spectrum.
 * The audio element holds the true state: buttons and sliders act on it, and its events run
 * through one handler that copies what it says into React state, from which the controls are
 * drawn. A first error swaps the element for one without crossOrigin, and only an error of that
 * one counts as failure. The spectrum comes once the sound has begun, and a pause doesn't take it
 * away.
 */
import { type RefObject, type SyntheticEvent, useEffect, useRef, useState } from "react";
import { IconButton } from "#/pages/kit/icon-button";
import { playAlone } from "#/pages/kit/play-alone";
import { useDarkMode } from "#/pages/kit/theme/theme-context";
import { useOnlineRetry } from "#/pages/kit/use-online-retry";
import { useTranslate } from "#/pages/kit/use-translate";
import { MediaElement } from "./media-element";
import { playingTime } from "./playing-time";
import { Spectrum } from "./spectrum";
import styles from "./audio-player.module.css";

/**
 * The names are those of the element's own properties, so that a part of this can be assigned
 * straight onto it.
 */
type SoundState = Pick<HTMLAudioElement, "paused" | "currentTime" | "duration" | "muted" | "volume">;

interface AudioPlayerProps {
  readonly address: string;
}

/** Plays a sound, and shows what is heard. Another address begins anew, whatever became of the former. */
export function AudioPlayer({ address }: AudioPlayerProps) {
  return <Player key={address} address={address} />;
}

function Player({ address }: AudioPlayerProps) {
  const t = useTranslate();
  const sound = useRef<HTMLAudioElement>(null);
  const [{ paused, currentTime, duration, muted, volume }, setState] = useState<SoundState>({
    paused: true,
    currentTime: 0,
    duration: 0,
    muted: false,
    volume: 1,
  });
  // Nothing sets this back, so a pause neither brings the large button back nor tears down the
  // spectrum.
  const [hasBegun, setBegun] = useState(false);
  /** One may begin it before it can play. The element forgets that when it gets its source, and another may take its place. */
  const [isWanted, setWanted] = useState(false);
  /** Some servers let a page play their sounds, but not read them. */
  const [isReadable, setReadable] = useState(true);
  const [hasFailed, setFailed] = useState(false);
  // Failure comes only when the sound is already taken as unreadable, so this changes the key back
  // and React builds a fresh element with crossOrigin. The wish is dropped, or the sound would
  // start by itself.
  useOnlineRetry(hasFailed, () => {
    setFailed(false);
    setReadable(true);
    setWanted(false);
  });

  function follow({ type, currentTarget: now }: SyntheticEvent<HTMLAudioElement>): void {
    if (now !== sound.current) return; // it pauses when another has taken its place
    // A pause can also come without a click, as at the end of the sound. If the wish outlived it,
    // an element that takes this one's place would begin to play.
    if (type === "pause") setWanted(false);
    setState({
      paused: now.paused,
      currentTime: now.currentTime,
      duration: now.duration,
      muted: now.muted,
      volume: now.volume,
    });
    if (!now.paused) setBegun(true);
  }
  // What the last event told decides the direction. The wish is stored along with the call to
  // play, since the call alone is lost when the element has no source yet.
  function toggle(): void {
    setWanted(paused);
    if (paused) sound.current!.play().catch(() => {}); // "error" tells of it
    else sound.current!.pause();
  }
  // Leaves the React state alone: the events for time and volume bring the new values back through
  // follow. Until then the sliders show the old ones.
  const change = (state: Partial<SoundState>) => Object.assign(sound.current!, state);

  return (
    <div className={styles.player}>
      <MediaElement
        kind="audio"
        address={address}
        key={String(isReadable)}
        ref={sound}
        {...(isReadable && { crossOrigin: "anonymous" })}
        preload="metadata"
        autoPlay={isWanted}
        onPlay={(event) => {
          playAlone(event);
          follow(event);
        }}
        onPause={follow}
        onTimeUpdate={follow}
        onDurationChange={follow}
        onVolumeChange={follow}
        onError={() => (isReadable ? setReadable(false) : setFailed(true))}
      />
      <div className={styles.stage}>
        {hasBegun && isReadable && <SoundSpectrum sound={sound} />}
        {!hasBegun && (
          <button
            type="button"
            className={styles.begin}
            disabled={hasFailed}
            aria-label={t("chat.audio-preview.play")}
            onClick={toggle}
          >
            <i className={hasFailed ? "i-hugeicons:volume-off" : "i-hugeicons:play"} aria-hidden />
          </button>
        )}
      </div>
      <div className={styles.controls}>
        <IconButton
          label={t(paused ? "chat.audio-preview.play" : "chat.audio-preview.pause")}
          icon={paused ? "i-hugeicons:play" : "i-hugeicons:pause"}
          disabled={hasFailed}
          onClick={toggle}
        />
        <input
          type="range"
          aria-label={t("chat.audio-preview.position")}
          min={0}
          max={Number.isFinite(duration) ? duration : 0}
          step="any"
          value={currentTime}
          onChange={({ target }) => change({ currentTime: Number(target.value) })}
        />
        <span className={styles.time}>
          {playingTime(currentTime)} / {playingTime(duration)}
        </span>
        <IconButton
          label={t(muted ? "chat.audio-preview.unmute" : "chat.audio-preview.mute")}
          icon={muted ? "i-hugeicons:volume-mute-02" : "i-hugeicons:volume-high"}
          onClick={() => change({ muted: !muted })}
        />
        <input
          type="range"
          className={styles.volume}
          aria-label={t("chat.audio-preview.volume")}
          min={0}
          max={1}
          step={0.05}
          value={muted ? 0 : volume}
          onChange={({ target }) => change({ volume: Number(target.value), muted: false })}
        />
      </div>
    </div>
  );
}

/**
 * Stands on the page only while the sound is readable. Web Audio gives out silence for a sound of
 * another origin that the page may not read, so going through it would mute the player.
 */
function SoundSpectrum({ sound }: { readonly sound: RefObject<HTMLAudioElement | null> }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const spectrum = useRef<Spectrum>(undefined);
  const isDark = useDarkMode();
  // The ref object stays the same between renders, so one Spectrum serves the canvas until it
  // goes.
  useEffect(() => {
    const created = new Spectrum(sound.current!, canvas.current!);
    spectrum.current = created;
    return () => created.dispose();
  }, [sound]);
  // Has to stand below the effect that creates the Spectrum: effects run in order, and this one
  // needs it on the first run. A new theme only sets a field, and the sound goes on undisturbed.
  useEffect(() => {
    spectrum.current!.isDark = isDark;
  }, [isDark]);
  return <canvas ref={canvas} className={styles.spectrum} />;
}
