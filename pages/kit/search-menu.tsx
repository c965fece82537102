import { Menu as Kit } from "@base-ui/react/menu";
import clsx from "clsx";
import type { ComponentProps, ReactNode } from "react";
import kitWords from "#/texts/source/tables/kit";
import { tableTranslate } from "#/texts/table-translate";
import { MenuContent } from "./menu";
import { useLanguage, useTranslate } from "./use-translate";
import controls from "./fields/control.module.css";
import styles from "./fields/select.module.css";

interface SearchMenuProps extends ComponentProps<typeof Kit.Root> {
  readonly query: string;
  readonly onQuery: (query: string) => void;
}

/** A menu with a field that searches it. The owner draws what fits the query. The first item is always ready for Enter. */
export function SearchMenu({ query, onQuery, ...root }: SearchMenuProps) {
  return (
    <Kit.FilterProvider filter={null} autoHighlight="always" value={query} onValueChange={onQuery}>
      <Kit.Root modal={false} {...root} />
    </Kit.FilterProvider>
  );
}

interface SearchMenuContentProps extends ComponentProps<typeof MenuContent> {
  /** What it is, for screen readers. */
  readonly label: string;
  /** Stands below the list. */
  readonly foot?: ReactNode;
  /** What to say when nothing fits. */
  readonly empty?: string;
}

export function SearchMenuContent(props: SearchMenuContentProps) {
  const { label, foot, empty, className, children, ...content } = props;
  const t = useTranslate();
  const language = useLanguage();
  return (
    <MenuContent aria-label={label} className={clsx(styles.searching, className)} {...content}>
      <Kit.Input
        className={clsx(controls.control, styles.search)}
        placeholder={t("search")}
        aria-label={t("search")}
      />
      <Kit.Empty className={styles.empty}>
        {empty ?? tableTranslate(kitWords, language)("nothingFound")}
      </Kit.Empty>
      <Kit.List className={styles.matches}>{children}</Kit.List>
      {foot}
    </MenuContent>
  );
}
