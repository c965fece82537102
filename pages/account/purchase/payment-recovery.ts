import { attempt } from "#/base/attempt";
import { pageStorage } from "#/base/page-storage";

const key = "zavik-chat-payment-recovery-pending-at";
const hour = 3600 * 1000;

/** A checkout opens since something has stopped for want of credits. Whoever shows the balance keeps looking for them. */
export function markPaymentRecoveryPending(): void {
  attempt("[payment] the checkout isn't remembered", () =>
    pageStorage("localStorage")?.setItem(key, String(Date.now())),
  );
}

/** There are credits again. */
export function clearPaymentRecoveryPending(): void {
  attempt("[payment] the checkout isn't forgotten", () => pageStorage("localStorage")?.removeItem(key));
}

export function isPaymentRecoveryPending(): boolean {
  return Date.now() - Number(pageStorage("localStorage")?.getItem(key)) < hour;
}
