import type { ComponentProps } from "react";
import { Button } from "./button";
import { useAction } from "./use-action";
import type { ReportTexts } from "./use-report";

interface ActionButtonProps extends Omit<ComponentProps<typeof Button>, "onClick" | "busy">, ReportTexts {
  readonly action: () => Promise<unknown>;
}

/** A button that is busy while its action runs, and says how it went. */
export function ActionButton({ action, done, failed, ...button }: ActionButtonProps) {
  const { isBusy, run } = useAction();
  return <Button {...button} busy={isBusy} onClick={() => void run(action, { done, failed })} />;
}
