import { useEffect, useState } from "react";
import { onAttention } from "#/pages/client/page-signals";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import {
  type CreditBalanceState,
  type CreditBalanceStore,
  creditBalanceStoreOf,
} from "./credit-balance-store";

interface CreditBalance extends CreditBalanceState {
  readonly refresh: CreditBalanceStore["refresh"];
  /** The credits are known as they were when this began, or later. */
  readonly isUpToDate: boolean;
}

/**
 * The account's credits and plan. Credits are bought in the browser, so this looks again when the user comes back to the
 * window: always, or when what is known isn't fresh any more.
 */
export function useCreditBalance({ always = false, includeSchedules = false } = {}): CreditBalance {
  const balance = creditBalanceStoreOf(useWebStore());
  const [isLookedUp, setIsLookedUp] = useState(false);
  useEffect(() => {
    const refresh = () => {
      void balance.refresh({ force: always, includeSchedules }).then(() => setIsLookedUp(true));
    };
    refresh();
    return onAttention(refresh);
  }, [balance, always, includeSchedules]);
  const state = useValue(balance.$.state$);
  return {
    ...state,
    isUpToDate: isLookedUp && !state.error,
    refresh: (options) => balance.refresh(options),
  };
}
