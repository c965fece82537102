/*
 * Maps the applet and automation procedures of the chat data onto two sets of owned records, which
 * differ in their kind and in the name of their id. Each procedure hands on the user's id first,
 * so that a record is looked up under its owner and not by its id alone.
 */
import type { AppletRecord, AutomationRecord } from "#/contracts/chat-data/applet";
import { OwnedRecords } from "../chat-data/owned-records";
import type { Procedures } from "../chat-data/procedures";
import type { CloudContext } from "../service";

export function appletProcedures(context: CloudContext) {
  const applets = new OwnedRecords<AppletRecord>(context, "applet");
  const automations = new OwnedRecords<AutomationRecord>(context, "automation");
  return {
    // The id comes with the input and isn't made here; the whole input becomes the record's
    // content.
    createApplet: (input, userId) => applets.create(userId, input.appletId, input),
    getApplet: ({ appletId }, userId) => applets.get(userId, appletId),
    listApplets: (page, userId) => applets.list(userId, page),
    updateApplet: ({ appletId, updates }, userId) => applets.update(userId, appletId, updates),
    deleteApplet: ({ appletId }, userId) => applets.delete(userId, appletId),

    createAutomation: (input, userId) => automations.create(userId, input.automationId, input),
    getAutomation: ({ automationId }, userId) => automations.get(userId, automationId),
    listAutomations: (page, userId) => automations.list(userId, page),
    updateAutomation: ({ automationId, updates }, userId) =>
      automations.update(userId, automationId, updates),
    deleteAutomation: ({ automationId }, userId) => automations.delete(userId, automationId),
  } satisfies Partial<Procedures>;
}
