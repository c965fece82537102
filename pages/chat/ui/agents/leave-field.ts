interface LeftField {
  /** As it stands in the field. */
  readonly text: string;
  readonly savedText: string;
  /** Since the field was opened, or since its text was refused. */
  readonly hasChanged: boolean;
  /** By a key or a button, rather than by going elsewhere. */
  readonly isDeliberate: boolean;
}

/** What happens when somebody is done with a field. One that must not be empty stays as it was. */
export function leaveField({
  text,
  savedText,
  hasChanged,
  isDeliberate,
}: LeftField): "save" | "stay" | "close" {
  if (text === savedText) return "close";
  if (text === "") return isDeliberate ? "stay" : "close";
  return hasChanged || isDeliberate ? "save" : "stay";
}
