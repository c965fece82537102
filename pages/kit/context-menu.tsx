import { ContextMenu as Kit } from "@base-ui/react/context-menu";

/** A menu at the pointer, for what is inside the trigger. Its content is a `MenuContent`. */
export const ContextMenu = Kit.Root;
export const ContextMenuTrigger = Kit.Trigger;
