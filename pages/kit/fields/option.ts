/** One of several things to choose from. */
export interface Option<Value extends string = string> {
  readonly value: Value;
  readonly label: string;
  /** The class of an icon. */
  readonly icon?: string;
  /** Says more about it, in smaller words. */
  readonly hint?: string;
  /** A search finds it by these, too. */
  readonly keywords?: string;
  readonly disabled?: boolean;
}
