import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { noop } from "#/base/noop";
import { fieldsOf } from "#/base/read-fields";
import type { SectionStore } from "./section-store";

/** Under which name each kind of section remembers how tall it is; some don't. */
const heightKeys = {
  scriptlet: "manualHeight",
  preview: "previewHeight",
  customRender: undefined,
  inputHandle: undefined,
} as const;

export type ContentSectionType = keyof typeof heightKeys;

/** A section that can be folded, around something that draws itself. */
export class ContentSectionStore<Type extends ContentSectionType, Content> implements SectionStore {
  readonly type: Type;
  readonly id: string | undefined;
  readonly content: Content;
  readonly collapsed$: Writable<boolean>;
  /** In pixels, where people have chosen it. */
  readonly height$: Writable<number | undefined>;
  readonly uiState$: SectionStore["uiState$"];
  readonly hasError$: Readable<boolean>;

  /** `id` tells several sections of one kind apart. */
  constructor(
    type: Type,
    content: Content,
    stored: unknown,
    options: { readonly id?: string; readonly hasError$?: Readable<boolean> } = {},
  ) {
    const heightKey = heightKeys[type];
    const { cardCollapsed, ...rest } = fieldsOf(
      options.id === undefined ? stored : fieldsOf(stored)[options.id],
    );
    const height = heightKey && rest[heightKey];
    this.type = type;
    this.id = options.id;
    this.content = content;
    this.collapsed$ = cell(cardCollapsed === true);
    this.height$ = cell(typeof height === "number" ? height : undefined);
    this.hasError$ = options.hasError$ ?? cell(false);
    this.uiState$ = derive(() => {
      const state = {
        ...(this.collapsed$.value && { cardCollapsed: true }),
        ...(heightKey && this.height$.value !== undefined && { [heightKey]: this.height$.value }),
      };
      return Object.keys(state).length > 0 ? state : undefined;
    }, equalData);
  }

  readonly dispose = noop;
}
