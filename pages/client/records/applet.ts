import { needed, recordOf, recordReader, textOf } from "#/base/read-fields";

/** An applet as the service stores it: `data` is the client's own record. */
export const readApplet = recordReader({ appletId: needed(textOf), data: needed(recordOf) });
