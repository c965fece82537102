/*
 * Brings up the whole cloud in one process, with an HTTP server for each role. The order matters:
 * the servers listen first, their ports make up the addresses in the settings, and only then are
 * the state, the clock, the control and the services built on them. The services share one
 * context, so they see the same records and the same time. At the end each server is joined to its
 * service, and the caller gets the settings, the control address and a way to close everything.
 */
import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { z } from "zod";
import type { ProjectRecord } from "#/contracts/chat-data/project";
import type { DeploymentSettings } from "#/contracts/deployment";
import { Accounts } from "./accounts/accounts";
import { createApiService } from "./accounts/api-service";
import { createWebApplication } from "./accounts/web-application";
import { deploymentSettings, type Role, roles } from "./addresses";
import { appletProcedures } from "./applets/applet-procedures";
import { billingRoutes } from "./billing/billing-routes";
import { Subscriptions } from "./billing/subscriptions";
import { createUsageService } from "./billing/usage-service";
import { Wallets } from "./billing/wallets";
import { createChatDataService } from "./chat-data/chat-data-service";
import { OwnedRecords } from "./chat-data/owned-records";
import { agentProcedures } from "./chat/agent-procedures";
import { createChatRouter, createPodAllocator } from "./chat/chat-router";
import { conversationProcedures } from "./chat/conversation-procedures";
import { listPromptExamples } from "./chat/prompt-examples";
import { skillProcedures } from "./chat/skill-procedures";
import { PacedClock } from "./clock";
import { createConnectorService } from "./connector-service";
import { ControlService } from "./control";
import { Bucket } from "./files/bucket";
import { createBucketService } from "./files/bucket-service";
import { StorageGrants } from "./files/storage-grants";
import { createUploadServices } from "./files/uploads";
import { AnswerFaults, answerFaultSchema } from "./http/answer-faults";
import { createMissingService, createRoutes } from "./http/routes";
import { listen, serve } from "./http/server";
import { createOpenedSite } from "./http/small-page";
import { createIconService } from "./icon-service";
import { invitationRoutes } from "./invitations/invitation-routes";
import { Invitations } from "./invitations/invitations";
import type { Leases } from "./leases";
import { createMapDataService } from "./map-data-service";
import { createPackageAssetsService } from "./packages/package-assets-service";
import { createRegistryService } from "./packages/registry-service";
import { createSearchService } from "./packages/search-service";
import { StarredPackages } from "./packages/starred-packages";
import { ProjectFiles } from "./projects/project-files";
import { projectProcedures } from "./projects/project-procedures";
import { createPromptFeedService } from "./prompt-feed-service";
import { createReleaseService } from "./release-service";
import type { CloudContext, CloudService } from "./service";
import { createSpeechService } from "./speech-service";
import { FileState } from "./state";
import { createCloudTaskService } from "./tasks/cloud-task-service";
import { createTelemetryService } from "./telemetry-service";
import { createVaultService } from "./vault/vault-service";

export interface CloudOptions {
  /** Where the cloud keeps everything. One cloud at a time may use it. */
  readonly folder: string;
  /** The first of the fixed ports; free ones without it. */
  readonly basePort?: number;
  /** The folder with the web build of the pages. */
  readonly webPages?: string;
  readonly leases?: Leases;
}

export interface Cloud {
  readonly settings: DeploymentSettings;
  /** GET answers the settings; POST to /faults/... sets what goes wrong. */
  readonly controlURL: string;
  /**
   * Resolves when all servers have closed; the state has been saved by then.
   */
  close(): Promise<void>;
}

/** Starts every service that the client talks to, in this process and on this machine. */
export async function startCloud({ folder, basePort, webPages, leases }: CloudOptions): Promise<Cloud> {
  // The server at an index belongs to the role at the same index. The port lookup and the serving
  // below both rely on this.
  const servers = roles.map(() => createServer());
  await listen(servers, basePort); // first of all: who doesn't get the ports leaves no folder
  // Asks the server itself, so that it also holds for free ports that the system picked. Before
  // listening a server has no address, and this would fail.
  const portOf = (role: Role) => (servers[roles.indexOf(role)]!.address() as AddressInfo).port;

  const settings = deploymentSettings(portOf);
  // The folder holds "state" for the records, and beside it "files", "objects" and "releases" for
  // the services that keep files.
  const state = new FileState(join(folder, "state"));
  // One clock for all, so that a change of its pace reaches every service that was given it.
  const clock = new PacedClock();
  const control = new ControlService(settings, leases);
  // One set of faults serves all roles but the control, and the path in a fault tells which
  // answers it is meant for.
  const faults = new AnswerFaults();
  control.fault("answer", answerFaultSchema, (fault) => faults.set(fault));
  // The factor must be above zero, and leaving it out stands for 1, the normal pace.
  control.fault("pace", z.strictObject({ factor: z.number().positive().default(1) }), ({ factor }) => {
    clock.pace = factor;
  });
  const accounts = new Accounts(state, clock);
  // The services and the servers both find the user this way, so they cannot disagree on who is
  // signed in.
  const userOf = (request: IncomingMessage) => accounts.userOf(request);
  const services = createServices({ state, control, clock, settings, userOf }, accounts, folder, webPages);

  // The state's own timer writes up to 100 milliseconds after a change. With this the server can
  // have everything written at once, so that an answer need not go out ahead of its records.
  const save = () => state.save();
  const closeServices = roles.map((role, index) => {
    // There is no service under "control" in the record. Keeping the test in a constant also lets
    // TypeScript rule that role out where the record is read.
    const isControl = role === "control";
    return serve(servers[index]!, isControl ? control : services[role], {
      // No page may set faults, and no fault spoils the control.
      pageOrigins: isControl ? [] : settings.pageOrigins,
      faults: isControl ? new AnswerFaults() : faults,
      userOf,
      save,
    });
  });

  return {
    settings,
    controlURL: `http://127.0.0.1:${portOf("control")}`,
    async close() {
      // All servers are told to close before anything is waited for. Up to the first await this
      // runs in one go, so the state is saved and closed before the caller gets the promise.
      const closing = closeServices.map((close) => close());
      state.close(); // at once, for another cloud may take over the free ports and the folder
      await Promise.all(closing);
    },
  };
}

/**
 * Builds the services in the order of their needs. The return type demands an entry for each role
 * except the control, so a new role doesn't compile until it has a service here.
 */
function createServices(
  context: CloudContext,
  accounts: Accounts,
  folder: string,
  webPages: string | undefined,
): Record<Exclude<Role, "control">, CloudService> {
  const { state, control, clock, settings } = context;
  // Usage, billing, subscriptions and invitations are all given this one object, so what one of
  // them books is what the others see.
  const wallets = new Wallets(state, clock);
  // The project procedures and the project files work on the same records; the chat router and the
  // tasks reach them through the files.
  const projects = new OwnedRecords<ProjectRecord>(context, "project");
  const projectFiles = new ProjectFiles(context, projects);
  // The procedures are merged into one object, so their names must differ between the groups: a
  // later one would silently replace an earlier one.
  const chatData = createChatDataService({
    ...agentProcedures(context),
    ...conversationProcedures(context),
    ...skillProcedures(context),
    ...projectProcedures(projects, projectFiles),
    ...appletProcedures(context),
    listPromptExamples: (query) => listPromptExamples(settings, query),
  });
  // The two halves work together: the uploads answer under "tools", while their store is handed to
  // the object store, which also serves the bucket.
  const { uploads, store } = createUploadServices(context, join(folder, "files"));
  const bucket = new Bucket(context, join(folder, "objects"));
  const grants = new StorageGrants(context, bucket);
  // The search and the routes of the console server share these, so both know the same stars.
  const stars = new StarredPackages(state);
  const invitations = new Invitations(state, clock, wallets);
  return {
    api: createApiService(accounts),
    "web-application": createWebApplication({
      accounts,
      settings,
      webPages,
      onInvited(code, user) {
        const inviterId = invitations.inviterOf(code);
        // A code that leads to no inviter is passed over, and nothing is booked for it.
        if (inviterId) invitations.accept(inviterId, user);
      },
    }),
    "chat-data": chatData,
    "pod-allocator": createPodAllocator(),
    "chat-router": createChatRouter(context, projectFiles),
    search: createSearchService(chatData, control, stars),
    registry: createRegistryService(settings),
    "cloud-tasks": createCloudTaskService(context, (uid, id) => projectFiles.textsOf(uid, id)),
    tools: uploads,
    "object-store": createBucketService(bucket, grants, store),
    usage: createUsageService(wallets),
    "console-server": createRoutes("console-server", {
      ...billingRoutes(context, accounts, wallets, new Subscriptions(state, clock, wallets)),
      ...invitationRoutes(invitations),
      ...grants.routes(),
      ...stars.routes(),
    }),
    console: createOpenedSite("console", { en: "ZAVIK console", zh: "ZAVIK 控制台" }),
    vault: createVaultService(context),
    connectors: createConnectorService(context),
    releases: createReleaseService(control, join(folder, "releases")),
    telemetry: createTelemetryService(state),
    icons: createIconService(),
    speech: createSpeechService(clock),
    "prompt-feed": createPromptFeedService(settings),
    "package-hub": createOpenedSite("package-hub", { en: "Package hub", zh: "工具包社区" }),
    "package-assets": createPackageAssetsService(),
    "product-site": createOpenedSite("product-site", { en: "ZAVIK AI", zh: "ZAVIK AI" }),
    "map-data": createMapDataService(),
    "language-models": createMissingService("language-models"),
    "package-index": createMissingService("package-index"),
    tunnel: createMissingService("tunnel"),
  };
}
