import { DesignerButton } from "#/pages/designer/kit/designer-button";
import type { OptionEntry } from "#/pages/designer/kit/option-group";
import { OptionMenu } from "#/pages/designer/kit/option-menu";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { type WidgetKind, widgetKinds } from "#/pages/flow/model/widget-kind";
import styles from "./value-widget.module.css";

interface KindButtonProps<Kind extends WidgetKind> {
  /** What the value is called, for screen readers. */
  readonly label: string;
  /** Nothing while there is no value. */
  readonly kind: WidgetKind | undefined;
  readonly options: readonly OptionEntry<Kind>[];
  readonly onChoose: (kind: Kind) => void;
  readonly disabled: boolean;
  /** Marks a value that is missing. */
  readonly showsError: boolean;
}

/** Says by an icon what a value is, and lets people choose that. */
export function KindButton<Kind extends WidgetKind>(props: KindButtonProps<Kind>) {
  const { label, kind, options, onChoose, disabled, showsError } = props;
  const words = useDesignerTexts();
  const unset = `<${words("inputHandleEditor.valueUnset")}>`;
  return (
    <OptionMenu
      options={options}
      chosen={options.flatMap((option) => ("value" in option && option.value === kind ? option.value : []))}
      onChoose={onChoose}
    >
      {(opener) => (
        <DesignerButton
          {...opener}
          dropDown
          className={styles.kind}
          disabled={disabled}
          variant={!kind && showsError ? "danger" : undefined}
          aria-label={`${label}: ${kind ? words(`preset.${kind}`) : unset}`}
        >
          {kind ? <i className={widgetKinds[kind].icon} aria-hidden /> : unset}
        </DesignerButton>
      )}
    </OptionMenu>
  );
}
