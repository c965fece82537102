/*
 * Holds a draft of the whole list of examples and writes it back in one call. ExampleEditor and
 * the delete buttons change the draft by index, while the folds remember by key which examples are
 * open. Confirming passes the draft to onSave and closes the dialog only on success; the cancel
 * button closes it at once, and the dialog's own closing goes through the leave handler, which is
 * told whether the draft differs from the given examples.
 */
import { useState } from "react";
import { deepEqual } from "#/base/equality";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { AgentExample } from "#/pages/client/records/agent";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { Fold } from "#/pages/kit/fold";
import { IconButton } from "#/pages/kit/icon-button";
import { InSteps } from "#/pages/kit/in-steps";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useAction } from "#/pages/kit/use-action";
import { useLeaveDraft } from "#/pages/kit/use-leave-draft";
import { useTranslate } from "#/pages/kit/use-translate";
import { slotKeysOf } from "../../../data/agents/agent-examples";
import { ExampleEditor } from "./example-editor";
import styles from "./examples-dialog.module.css";

interface ExamplesDialogProps {
  readonly examples: readonly AgentExample[];
  /**
   * Passed on unread to slotKeysOf, which makes of it the keys that every example's editor offers.
   */
  readonly slotConfig: unknown;
  /**
   * Gets the complete list, including the examples that weren't touched.
   */
  readonly onSave: (examples: readonly AgentExample[]) => Promise<void>;
  readonly onClose: () => void;
}

const icons = { list: "i-hugeicons:menu-01", grid: "i-hugeicons:grid-view" } as const;

/** Changes a copy of an agent's examples, which stays here until the service has taken it. */
export function ExamplesDialog({ examples, slotConfig, onSave, onClose }: ExamplesDialogProps) {
  const t = useTranslate();
  const { isBusy, run } = useAction();
  // The examples given are taken as the draft on the first render only. If the property changes
  // later, the draft stays as the user left it.
  const [edited, setEdited] = useState(examples);
  // Editors are drawn just for the keys in here, so a closed example costs no more than its head.
  const [openKeys, setOpenKeys] = useState<ReadonlySet<string>>(new Set());
  const slotKeys = slotKeysOf(slotConfig);
  // Compares by content and not by identity: a title changed from "Tea" to "Teas" and back to
  // "Tea" no longer counts as a change.
  const leave = useLeaveDraft(!deepEqual(edited, examples), t("chatAgent.examples.label"), onClose);

  function add(type: AgentExample["type"]): void {
    // The key comes from the clock, for example example_1000 at 1000 milliseconds. It identifies
    // the fold and its open state, so it must stay the same while the title changes.
    const fields = { key: `example_${Date.now()}`, title: "" };
    // A grid example gets an empty cover address from the start, because its editor passes
    // coverUrl to the field without a fallback.
    setEdited([...edited, type === "list" ? { type, ...fields } : { type, ...fields, coverUrl: "" }]);
    // The new example starts open, ready to be filled in. The set is copied first, since React
    // skips an update that hands it the same object.
    setOpenKeys(new Set(openKeys).add(fields.key));
  }

  // Sets the state it is told instead of flipping the current one, so an event that merely repeats
  // what add has already set changes nothing.
  function toggle(key: string, isOpen: boolean): void {
    const keys = new Set(openKeys);
    if (isOpen) keys.add(key);
    else keys.delete(key);
    setOpenKeys(keys);
  }

  async function confirm(): Promise<void> {
    // If the save doesn't succeed, onClose isn't reached, and the dialog stays open with the draft
    // intact for another try.
    if (await run(() => onSave(edited))) onClose();
  }

  return (
    <Dialog
      title={t("chatAgent.examples.modalTitle")}
      width={700}
      onClose={leave}
      actions={
        <>
          <Button onClick={onClose}>{t("cancel")}</Button>
          <Button variant="primary" busy={isBusy} onClick={() => void confirm()}>
            {t("confirm")}
          </Button>
        </>
      }
    >
      {edited.length === 0 && <p className={styles.none}>{t("chatAgent.examples.emptyInEditor")}</p>}
      <InSteps
        items={edited}
        draw={(example, index) => (
          <Fold
            key={example.key}
            className={styles.example}
            open={openKeys.has(example.key)}
            onToggle={({ currentTarget }) => toggle(example.key, currentTarget.open)}
            headClassName={styles.head}
            head={
              <>
                <i className={icons[example.type]} aria-hidden />
                <span className={styles.title}>
                  {shownLine(example.title) || t("chatAgent.examples.untitled")}
                </span>
              </>
            }
            action={
              <IconButton
                icon="i-hugeicons:delete-02"
                label={t("delete")}
                tooltip={false}
                onClick={() => setEdited(edited.toSpliced(index, 1))}
              />
            }
          >
            {openKeys.has(example.key) && (
              <ExampleEditor
                example={example}
                slotKeys={slotKeys}
                onChange={(changed) => setEdited(edited.with(index, changed))}
              />
            )}
          </Fold>
        )}
      />
      <Menu>
        <MenuTrigger render={<Button block icon="i-hugeicons:add-01" />}>
          {t("chatAgent.examples.add")}
        </MenuTrigger>
        <MenuContent>
          {(["list", "grid"] as const).map((type) => (
            <MenuItem key={type} onClick={() => add(type)}>
              <i className={icons[type]} aria-hidden />
              {t(`chatAgent.examples.type.${type}`)}
            </MenuItem>
          ))}
        </MenuContent>
      </Menu>
    </Dialog>
  );
}
