/*
 * Offers the mobile app in a popover under a button, as a code to scan, as links to the store and
 * as an address to copy. All of them are made from one address of the deployment. The popover's
 * open state is held here, so that both the trigger and a chosen link can change it.
 */
import { useState } from "react";
import { deployment } from "#/pages/client/deployment";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { lazyView } from "#/pages/kit/lazy-module";
import { Popover, PopoverContent, PopoverTrigger } from "#/pages/kit/popover";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./download-mobile-app-button.module.css";

/**
 * The dynamic import keeps the QR library out of the code that the top bar needs at the start.
 * `lazyView` is given the component itself, so the named export is picked out here.
 */
const QRCode = lazyView(async () => (await import("qrcode.react")).QRCodeSVG);

export function DownloadMobileAppButton() {
  const t = useTranslate();
  const copy = useCopy();
  const [isOpen, setIsOpen] = useState(false);
  // The iPad link appends "?platform=ipad" to this, so the address must have no query of its own.
  // The code encodes it in fixed dark on white with a margin of four modules, which scanners need
  // whatever the colours of the page are.
  const { mobileAppURL } = deployment();
  // Both store buttons close the popover, since the user goes on in the new tab. Copying doesn't
  // pass through here and leaves it open, with the code still in view.
  const openStore = (url: string) => {
    openInNewTab(url);
    setIsOpen(false);
  };
  return (
    <Popover open={isOpen} onOpenChange={setIsOpen}>
      <PopoverTrigger
        render={
          <IconButton
            icon="i-hugeicons:smart-phone-01"
            label={t("chatWeb.downloadMobileApp.entry")}
            tooltip={false}
          />
        }
      >
        {t("chatWeb.downloadMobileApp.entry")}
      </PopoverTrigger>
      <PopoverContent
        label={t("chatWeb.downloadMobileApp.title")}
        align="end"
        sideOffset={8}
        className={styles.content}
      >
        <h2 className={styles.title}>{t("chatWeb.downloadMobileApp.title")}</h2>
        <p className={styles.description}>{t("chatWeb.downloadMobileApp.description")}</p>
        <figure className={styles.code}>
          <div className={styles.square}>
            <QRCode
              title={t("chatWeb.downloadMobileApp.qrCaption")}
              value={mobileAppURL}
              size={192}
              marginSize={4}
              bgColor="#ffffff"
              fgColor="#111111"
            />
          </div>
          <figcaption>{t("chatWeb.downloadMobileApp.qrCaption")}</figcaption>
        </figure>
        <Button variant="primary" block onClick={() => openStore(mobileAppURL)}>
          {t("chatWeb.downloadMobileApp.openAppStore")}
        </Button>
        <div className={styles.more}>
          <Button variant="quiet" onClick={() => openStore(`${mobileAppURL}?platform=ipad`)}>
            {t("chatWeb.downloadMobileApp.openIpadStore")}
          </Button>
          <Button variant="quiet" onClick={() => void copy(mobileAppURL)}>
            {t("chatWeb.downloadMobileApp.copyLink")}
          </Button>
        </div>
      </PopoverContent>
    </Popover>
  );
}
