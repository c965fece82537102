import { useState } from "react";

interface Renaming {
  readonly name: string;
  /** Why nothing can be called so; nothing for a good name. The former name is always good. */
  readonly refuse: (name: string) => string | undefined;
  readonly onRename: (name: string) => void;
}

/** What a `DesignerInput` needs to rename something: it tells at once what is wrong, and gives only good names on. */
export function useRenaming({ name, refuse, onRename }: Renaming) {
  const [typed, setTyped] = useState<string>();
  return {
    value: name,
    warning: typed === undefined ? undefined : refuse(typed),
    restoring: true,
    onChange: setTyped,
    onCommit(text: string) {
      if (text !== name && refuse(text) === undefined) onRename(text);
    },
    onBlur: () => setTyped(undefined),
  };
}
