import {
  type ChangeEvent,
  type CompositionEvent,
  type FocusEvent,
  type KeyboardEvent,
  useContext,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from "react";
import { mostInField, slownessOf } from "#/base/foreign-text/field-weight";
import { isComposing } from "#/pages/kit/is-composing";
import { ReplacedTextContext } from "./replaced-text";
import { followValue, leaveDraft, typeText } from "./text-draft";

type TextElement = HTMLInputElement | HTMLTextAreaElement;

export interface TextEntry {
  readonly value: string | undefined;
  /** Gets every edit. An input method's text comes whole. */
  readonly onChange?: (text: string) => void;
  /** Gets the text that the user has finished, with Enter or by leaving the field. Escape takes it back. */
  readonly onCommit?: (text: string) => void;
  /** Commits every half second while the user types, too: should the program end now, the text is there. */
  readonly keepsTyping?: boolean;
  /** Shows the value again when the user leaves, whatever was typed. */
  readonly restoring?: boolean;
  readonly onFocus?: () => void;
  readonly onBlur?: () => void;
  /** The user has left the field by this key, and the focus can go elsewhere. */
  readonly onKeyLeave?: (key: "Enter" | "Escape") => void;
  /** Gets -1 for the upper arrow and 1 for the lower one. */
  readonly onNavigate?: (step: -1 | 1) => void;
}

const keepMs = 500;

/** The browser lays out all that stands in a field: of a text of millions of letters, nobody sees more than the beginning. */
const longest = { seen: 5000, edited: 1_000_000 };
/** Some scripts take so long that a hundredth of it holds the page up, and a canvas shows dozens of fields. */
const longestSlow = { seen: 300, edited: 2500 };
const mostSlowness = { seen: mostInField / 5, edited: mostInField };

/** Lets a text field have a text of its own while the user edits it. Answers what its element needs. */
export function useTextEntry(entry: TextEntry) {
  const { value = "", onChange, restoring = false, keepsTyping = false } = entry;
  const [draft, setDraft] = useState(() => followValue({ value }, value));
  const [isFocused, setFocused] = useState(false);
  const ref = useRef<TextElement>(null);
  const isUnreported = useRef(false);
  /** What has been committed since the user came. */
  const kept = useRef<string>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Who isn't done yet goes on in their own text.
  if (draft.value !== value)
    setDraft(keepsTyping && isFocused ? { ...draft, value } : followValue(draft, value));

  const shown = draft.text ?? value;
  const place = isFocused ? "edited" : "seen";
  const isUntouched = draft.begun === undefined;
  const isTooSlow = useMemo(
    () =>
      isUntouched &&
      shown.length > longestSlow[place] &&
      slownessOf(shown.slice(0, longest[place])) > mostSlowness[place],
    [isUntouched, shown, place],
  );
  const isShortened = isTooSlow || (isUntouched && shown.length > longest[place]);

  // React reports each edit as a change; only the browser's own event tells that the user is done.
  const tellReplaced = useContext(ReplacedTextContext);
  const commit = useEffectEvent((text: string) => {
    const isReplaced = draft.begun !== undefined && ![draft.begun, kept.current, text].includes(value);
    // Where every edit is reported, another value is the user's own.
    if (isReplaced && !onChange) tellReplaced(value, ref.current!);
    kept.current = text;
    entry.onCommit?.(text);
  });
  useEffect(() => {
    const element = ref.current!;
    const listen = () => commit(element.value);
    element.addEventListener("change", listen);
    return () => {
      element.removeEventListener("change", listen);
      clearTimeout(timer.current);
    };
  }, []);

  function keepSoon(element: TextElement): void {
    if (!keepsTyping) return;
    timer.current ??= setTimeout(() => {
      timer.current = undefined;
      // Who has cleared the field is about to write something else.
      if (element.value !== "" && !isUnreported.current) commit(element.value);
    }, keepMs);
  }

  function stopKeeping(): void {
    clearTimeout(timer.current);
    timer.current = undefined;
  }

  function takeBack(element: TextElement): void {
    const { begun } = draft;
    stopKeeping();
    const takesBack = onChange ?? (kept.current === value ? entry.onCommit : undefined);
    kept.current = undefined;
    const isChanged = begun !== undefined && begun !== value;
    // Set by a script, the text is nothing that the browser would report as a change.
    element.value = takesBack && isChanged ? begun : value;
    setDraft({ value });
    if (isChanged) takesBack?.(begun);
  }

  const element = {
    ref: ref as React.RefObject<never>,
    value: isShortened ? shown.slice(0, isTooSlow ? longestSlow[place] : longest.seen) : shown,
    onChange({ currentTarget, nativeEvent }: ChangeEvent<TextElement>) {
      const text = currentTarget.value;
      setDraft((former) => typeText(former, text));
      isUnreported.current = (nativeEvent as InputEvent).isComposing;
      if (!isUnreported.current) onChange?.(text);
      keepSoon(currentTarget);
    },
    onCompositionEnd({ currentTarget }: CompositionEvent<TextElement>) {
      if (isUnreported.current) onChange?.(currentTarget.value);
      isUnreported.current = false;
      keepSoon(currentTarget);
    },
    onKeyDown(event: KeyboardEvent<TextElement>) {
      if (isComposing(event)) return;
      const { key, currentTarget } = event;
      if (key === "Enter" && currentTarget instanceof HTMLInputElement) {
        event.preventDefault(); // the key would press the button that gets the focus next
        currentTarget.blur();
        entry.onKeyLeave?.(key);
      } else if (key === "Escape") {
        // What lies around the field stays open while there is something to take back.
        if (draft.begun !== undefined) event.stopPropagation();
        takeBack(currentTarget);
        currentTarget.blur();
        entry.onKeyLeave?.(key);
      } else if (entry.onNavigate && (key === "ArrowUp" || key === "ArrowDown")) {
        event.preventDefault();
        entry.onNavigate(key === "ArrowUp" ? -1 : 1);
      }
    },
    onFocus() {
      setFocused(true);
      kept.current = undefined;
      entry.onFocus?.();
    },
    onBlur({ currentTarget }: FocusEvent<TextElement>) {
      setFocused(false);
      stopKeeping();
      // The browser reports no change to who has come back to the text with which they began.
      if (kept.current !== undefined && kept.current !== currentTarget.value) commit(currentTarget.value);
      setDraft((former) => (restoring ? { value: former.value } : leaveDraft(former)));
      entry.onBlur?.();
    },
  };
  return { element, ref, isFocused, isShortened };
}
