import { Component, type ReactNode } from "react";
import { Button } from "./button";
import { Note } from "./note";
import { useTranslate } from "./use-translate";

interface FaultBoundaryProps {
  /** Stands in the place of what can't be drawn; by default a note about it. */
  readonly otherwise?: ReactNode;
  readonly children: ReactNode;
}

/** Data from outside may have any shape: a view that can't take it says so, and takes nothing else away. */
export class FaultBoundary extends Component<FaultBoundaryProps, { readonly hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown): void {
    console.error("[FaultBoundary] a part of the page can't be shown", error);
  }

  override render(): ReactNode {
    const retry = () => this.setState({ hasFailed: false });
    const { otherwise = <FaultNote onRetry={retry} />, children } = this.props;
    return this.state.hasFailed ? otherwise : children;
  }
}

function FaultNote({ onRetry }: { readonly onRetry: () => void }) {
  const t = useTranslate();
  const retry = (
    <Button small onClick={onRetry}>
      {t("retry")}
    </Button>
  );
  return (
    <Note tone="danger" action={retry}>
      {t("preview.failed")}
    </Note>
  );
}
