import { z } from "zod";
import { JsonRecord, patch, Time } from "./fields";

/** Applets, automations and API applets are one shape under three key fields: `data` is the client's own record. */
const stored = { userId: z.string(), data: JsonRecord, createdAt: Time, updatedAt: Time };

export const AppletRecord = z.object({ appletId: z.string(), ...stored });
export type AppletRecord = z.infer<typeof AppletRecord>;

export const AutomationRecord = z.object({ automationId: z.string(), ...stored });
export type AutomationRecord = z.infer<typeof AutomationRecord>;

export const ApiAppletRecord = z.object({ apiAppletId: z.string(), ...stored });

const updates = z.object({ data: JsonRecord.optional(), updatedAt: Time.optional() });

export const AppletPatch = patch("applet", updates);
export const AutomationPatch = patch("automation", updates);
export const ApiAppletPatch = patch("api applet", updates);
