/*
 * Shows the kit's popups in three specimens: those that hang on a button, those that lie over the
 * page, and toasts. The menu and the context menu draw their entries from the same component, so
 * the two can be compared entry by entry. The dialog and the drawer share one state that says
 * which of them is open. The confirmation has no state here: a call opens it, and its awaited
 * answer ends in a toast.
 */
import { useState } from "react";
import { Button } from "../button";
import { askWhether } from "../confirmation";
import { ContextMenu, ContextMenuTrigger } from "../context-menu";
import { Dialog } from "../dialog";
import { Drawer } from "../drawer";
import { TextInput } from "../fields/text-input";
import { IconButton } from "../icon-button";
import { Menu, MenuContent, MenuItem, MenuSeparator, MenuTrigger } from "../menu";
import { Popover, PopoverContent, PopoverTrigger } from "../popover";
import { toast } from "../toast";
import { WithTooltip } from "../tooltip";
import { Specimen } from "./specimen";

export function Popups() {
  return (
    <>
      <Specimen title="Beside what they belong to">
        <Menu>
          <MenuTrigger render={<Button />}>Menu</MenuTrigger>
          <MenuContent>
            <Items />
          </MenuContent>
        </Menu>
        <ContextMenu>
          <ContextMenuTrigger render={<Button />}>Menu of the right button</ContextMenuTrigger>
          <MenuContent>
            <Items />
          </MenuContent>
        </ContextMenu>
        <Popover>
          <PopoverTrigger render={<Button />}>Popover</PopoverTrigger>
          <PopoverContent label="What belongs to it">Whatever belongs to the button.</PopoverContent>
        </Popover>
        <WithTooltip label="What the button does">
          <Button>Tooltip</Button>
        </WithTooltip>
      </Specimen>
      <Specimen title="Over the page">
        <Dialogs />
      </Specimen>
      <Specimen title="Toasts">
        <Button onClick={() => toast.success("Copied")}>Success</Button>
        <Button onClick={() => toast.info("The flow runs in the cloud")}>Information</Button>
        <Button onClick={() => toast.warning("The chart is still loading")}>Warning</Button>
        <Button onClick={() => toast.error("Failed to copy to clipboard")}>Failure</Button>
      </Specimen>
    </>
  );
}

/**
 * The entries have no click handlers, so choosing one runs nothing from here. Between them they
 * show a plain, a disabled and a dangerous entry, with a separator before the last.
 */
function Items() {
  return (
    <>
      <MenuItem>
        <i className="i-hugeicons:copy-01" />
        Copy
      </MenuItem>
      <MenuItem disabled>
        <i className="i-hugeicons:settings-02" />
        Disabled
      </MenuItem>
      <MenuSeparator />
      <MenuItem danger>
        <i className="i-hugeicons:delete-02" />
        Delete
      </MenuItem>
    </>
  );
}

function Dialogs() {
  // One value for both, so the dialog and the drawer can't be open together. Undefined means that
  // neither is.
  const [open, setOpen] = useState<"dialog" | "drawer">();
  const close = () => setOpen(undefined);
  // Both the button "Confirmation" and "Delete" inside the dialog call this. It leaves `open`
  // alone, so a dialog from which it was called stays mounted while the question is asked.
  const ask = async () => {
    const isConfirmed = await askWhether({
      title: "Delete secret",
      object: "The key of the weather service",
      consequence: "Flows that use it will fail.",
      action: "Delete",
      danger: true,
    });
    // Either answer gives a toast of the same kind, and only its words tell which one came back.
    toast.info(isConfirmed ? "Confirmed" : "Not confirmed");
  };
  // The dialog is mounted only while it is open, so its uncontrolled text field starts again from
  // the default each time; "Cancel" and "Rename" both just close it, and what was typed is
  // dropped. The drawer stays mounted and is told through `open` instead.
  return (
    <>
      <Button onClick={() => setOpen("dialog")}>Dialog</Button>
      <Button onClick={() => setOpen("drawer")}>Drawer</Button>
      <Button onClick={() => void ask()}>Confirmation</Button>
      {open === "dialog" && (
        <Dialog
          title="Rename the flow"
          extra={<IconButton icon="i-hugeicons:copy-01" label="Copy" />}
          actions={
            <>
              <Button variant="quiet" danger onClick={() => void ask()}>
                Delete
              </Button>
              <Button onClick={close}>Cancel</Button>
              <Button variant="primary" onClick={close}>
                Rename
              </Button>
            </>
          }
          onClose={close}
        >
          <TextInput aria-label="Name" defaultValue="Weather every morning" />
        </Dialog>
      )}
      <Drawer label="Drawer" open={open === "drawer"} onClose={close}>
        {null}
      </Drawer>
    </>
  );
}
