/*
 * Shows a card for each pack in `topUpPacks`, with a button that fetches a checkout address and
 * opens it. All cards share one `useAction`, so while it is busy the chosen card shows that it is
 * loading and the others are disabled.
 */
import { useState } from "react";
import { Button } from "#/pages/kit/button";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { fetchTopUpUrl, openPurchaseUrl } from "./checkout";
import { type TopUpPack, topUpPacks } from "./top-up-packs";
import styles from "./offer-cards.module.css";

/** Credits to buy at once. One checkout opens at a time. */
export function TopUpCards() {
  const t = useTranslate();
  // Undefined where no layout gives a context; `openPurchaseUrl` is then called without an opener.
  const openExternal = useLayoutOutletContext()?.openExternal;
  const { isBusy, run } = useAction();
  const [chosen, setChosen] = useState<TopUpPack>();

  function buy(pack: TopUpPack): void {
    setChosen(pack);
    // Fetching and opening both happen inside `run`, so the buttons stay busy until the page has
    // been opened, and a failure of either ends up in the same place.
    void run(async () => openPurchaseUrl(await fetchTopUpUrl(pack.priceCode, location.href), openExternal));
  }

  return (
    <div className={styles.cards}>
      {topUpPacks.map((pack) => {
        // `chosen` stays set after the checkout is done, so it says nothing without `isBusy`.
        // Comparing by identity works because the packs are constants of their module.
        const isOpening = isBusy && pack === chosen;
        return (
          <section key={pack.priceCode} className={styles.card}>
            <h4 className={styles.title}>{t(pack.title)}</h4>
            <strong className={styles.price}>${pack.dollars}</strong>
            <p className={styles.description}>{t(pack.description)}</p>
            <Button block busy={isOpening} disabled={isBusy && !isOpening} onClick={() => buy(pack)}>
              {isOpening
                ? t("billing.purchaseOptions.topupLoadingButton")
                : t("billing.purchaseOptions.topupButton")}
            </Button>
          </section>
        );
      })}
    </div>
  );
}
