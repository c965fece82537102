/*
 * Lists the signed-in user's details, each with a button to copy it, under a summary whose button
 * copies them all. The fields and their order come from `accountFields`, so a field added there
 * appears here by itself. Reading and copying part ways for blank values: the page shows a
 * placeholder, which must not reach the clipboard.
 */
import { accountFields, formatAccountInfo } from "#/pages/account/account-info";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { UserAvatar } from "#/pages/kit/user-avatar";
import { useUserProfile } from "#/pages/session/use-user-profile";
import styles from "./account-panel.module.css";

/** Who is signed in, for the user to read and to copy. */
export function AccountPanel() {
  const t = useTranslate();
  const copy = useCopy();
  const user = useUserProfile();
  // For display only. A value of two spaces is trimmed to nothing and so becomes the placeholder.
  const shown = (value: string) => value.trim() || t("settings.accountEmptyValue");
  return (
    <>
      <div className={styles.summary}>
        <UserAvatar user={user} size={40} />
        <div className={styles.names}>
          <div className={styles.nickname}>{shown(user.nickname)}</div>
          <div className={styles.username}>{shown(user.username)}</div>
        </div>
        <Button
          icon="i-hugeicons:copy-01"
          onClick={() => void copy(formatAccountInfo(user, t), t("settings.accountInfoCopied"))}
        >
          {t("settings.copyAccountInfo")}
        </Button>
      </div>
      <dl className={styles.fields}>
        {accountFields.map(({ name, label }) => {
          // Kept without the placeholder, because this is what gets copied; when it is empty the
          // button is disabled.
          const value = user[name].trim();
          // Names the field in three places: the term, the button's label and the message after
          // copying.
          const field = t(label);
          return (
            <div key={name} className={styles.field}>
              <dt>{field}</dt>
              <dd>
                <span className={styles.value} title={shown(value)}>
                  {shown(value)}
                </span>
                <IconButton
                  label={`${t("copy")} ${field}`}
                  icon="i-hugeicons:copy-01"
                  disabled={!value}
                  onClick={() => void copy(value, t("settings.accountFieldCopied", { field }))}
                />
              </dd>
            </div>
          );
        })}
      </dl>
    </>
  );
}
