import { needed, type Read, recordOf, recordReader, textOf } from "#/base/read-fields";

/** An applet as the service keeps it: `data` is the client's own record. */
export type StoredApplet = Read<typeof readApplet>;
export const readApplet = recordReader({ appletId: needed(textOf), data: needed(recordOf) });
