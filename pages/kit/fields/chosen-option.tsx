import type { Option } from "./option";
import controls from "./control.module.css";

interface ChosenOptionProps {
  readonly option: Option | undefined;
  /** Stands there while nothing is chosen. */
  readonly placeholder: string | undefined;
}

/** What a closed list of options shows. */
export function ChosenOption({ option, placeholder }: ChosenOptionProps) {
  return (
    <>
      {option?.icon && <i className={option.icon} aria-hidden />}
      <span className={controls.value} data-placeholder={option ? undefined : ""}>
        {option?.label ?? placeholder}
      </span>
      <i className="i-hugeicons:arrow-down-01" aria-hidden />
    </>
  );
}
