/*
 * A button that opens the payment dialog and finishes once that reports a higher balance: it
 * closes the dialog, names the new balance in a toast and tells its owner through onAdded.
 */
import { useCallback, useState } from "react";
import { Button } from "#/pages/kit/button";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { PaymentDialog } from "./payment-dialog";
import { topUpPacks } from "./top-up-packs";

interface AddCreditsButtonProps {
  readonly onViewUsage: () => void;
  /** There are credits again. */
  readonly onAdded?: () => void;
  readonly variant?: "primary" | "default";
}

/** The way on where something in the chat has stopped for want of credits. */
export function AddCreditsButton({ onViewUsage, onAdded, variant = "default" }: AddCreditsButtonProps) {
  const t = useTranslate();
  const [isOpen, setIsOpen] = useState(false);
  // Held here and not in the dialog, which is unmounted on closing, so the chosen pack is still
  // chosen when it opens again.
  const [pack, setPack] = useState(topUpPacks[0]);
  // The dialog's effect depends on this function, so a new one at each render would run it again
  // while the credits still count as arrived.
  const finish = useCallback(
    (credits: string) => {
      setIsOpen(false);
      toast.success(`${t("chatError.paymentDialog.currentCredits")}: ${credits}`);
      onAdded?.();
    },
    [t, onAdded],
  );
  return (
    <>
      <Button small variant={variant} onClick={() => setIsOpen(true)}>
        {t("chatError.paymentRequired.primaryAction")}
      </Button>
      {isOpen && (
        <PaymentDialog
          pack={pack}
          onChoose={setPack}
          onClose={() => setIsOpen(false)}
          onCreditsAvailable={finish}
          onViewUsage={onViewUsage}
        />
      )}
    </>
  );
}
