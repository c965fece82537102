import OSS from "ali-oss";
import { expect, onTestFinished, test, vi } from "vitest";
import { DisposableBag } from "#/base/lifetime";
import { callProcedure } from "#/pages/client/call-procedure";
import { UnreadableAnswerError } from "#/pages/client/request-error";
import { uploadInputFile } from "#/pages/client/uploads/upload-input-file";
import { ProjectsService } from "#/pages/flow/workspace/project/projects-service";
import { Launcher } from "#/pages/shell/launcher/launcher";
import { fileEntry } from "#/pages/storage/data/file-entry";
import { FileLinks } from "#/pages/storage/data/file-links";
import { MemoryStorage } from "#/pages/storage/data/memory-storage";
import { OssStorage } from "#/pages/storage/data/oss-storage";
import { StorageGrant } from "#/pages/storage/data/storage-grant";
import { draftOfCredential } from "#/pages/vault/credentials/credential-draft";
import { vaultOptions } from "#/pages/vault/picker/vault-options";
import { draftOf } from "#/pages/vault/secrets/secret-draft";
import { vaultService } from "#/pages/vault/vault-service";
import { VaultStore } from "#/pages/vault/vault-store";
import { SpoiltCloud, type Use } from "./spoil-answers";

const secret = { name: "Mail", type: "Custom", value: [{ key: "PASSWORD", value: "tea" }], updatedAt: 1 };
const credential = { id: "c", name: "Documents", kind: "credential", type: "google_oauth2", updatedAt: 1 };
const client = { clientID: "me", clientSecret: "mine", scope: ["read", "write"] };
const callbackURL = "http://zavik-ai.localhost/credential-callback";

const uses: readonly Use[] = [
  {
    name: "the vault",
    needs: ["vaultlets"],
    see: async () => {
      const store = new VaultStore();
      await store.refresh();
      const [items, state] = [store.$.vaultItems$.peek(), store.$.state$.peek()];
      store.dispose();
      if (state.kind === "failed") throw state.error;
      const options = [...vaultOptions("secret", items, false), ...vaultOptions("credential", items, false)];
      return items.map((item) => [
        options.length,
        item.kind === "secret" ? draftOf(item) : draftOfCredential(item),
      ]);
    },
  },
  { name: "a new secret", needs: ["id"], see: async () => [await vaultService.createSecret(secret)] },
  {
    name: "a sign-in to another service",
    needs: ["url"],
    see: async () => [
      await vaultService.beginSignIn({
        name: "Own",
        type: "github_oauth2",
        isUserDefined: false,
        callbackURL,
      }),
    ],
  },
  {
    name: "cloud files",
    needs: ["data", "data.credentials", "data.storage"].concat(
      ["accessKeyId", "secretAccessKey", "sessionToken"].map((name) => `data.credentials.${name}`),
      ["endpoint", "region", "bucket", "prefix"].map((name) => `data.storage.${name}`),
    ),
    see: async () => {
      const storage = new OssStorage(new StorageGrant());
      return [
        await storage.link("/tea.txt", { seconds: 60 }),
        await storage.previewLink("/tea.png", 60),
        storage.isFull,
      ];
    },
  },
  {
    name: "a lasting link",
    needs: ["data", "data.url"],
    see: async () => {
      const [object] = (await new MemoryStorage({ "/tea.png": "" }).list({ prefix: "/", limit: 1 })).objects;
      return new FileLinks(new MemoryStorage()).favoritesOf([fileEntry(object!)]);
    },
  },
  {
    name: "an upload",
    needs: ["data", "data.url", "data.presigned_urls.1"].concat(
      ["upload_id", "part_size", "total_parts", "presigned_urls"].map((name) => `data.${name}`),
    ),
    see: async () => [await uploadInputFile(new File(["tea"], "tea.txt"))],
  },
  {
    name: "the sign-in of the desktop application",
    needs: ["uid", "authID"],
    see: async () => {
      const links: string[] = [];
      const signIn = vi.fn();
      const launcher = new Launcher(
        { scheme: "zavik-ai", nonce: "1" },
        { openLink: (link) => links.push(link), signIn },
      );
      await launcher.load();
      const { kind } = launcher.$.state$.peek();
      launcher.dispose();
      // The page says so and offers to try again, or to sign in.
      if (kind === "failed" || signIn.mock.calls.length > 0) throw new UnreadableAnswerError();
      return links;
    },
  },
  {
    name: "the list of workflows",
    see: async () => {
      const projects = new ProjectsService("alex");
      const listed = await projects.listProjects().finally(() => projects.dispose());
      return [...listed.values()].map(({ name }) => name.trim());
    },
  },
  {
    name: "a workflow",
    needs: ["projectId", "files", "filesVersion"],
    see: async () => {
      const projects = new ProjectsService("alex");
      const bag = new DisposableBag();
      try {
        return (await projects.openFiles("tea", bag)).paths();
      } finally {
        bag.dispose();
        projects.dispose();
      }
    },
  },
  {
    name: "the workflow of a conversation",
    needs: ["projectId"],
    see: async () => {
      const projects = new ProjectsService("alex");
      return [await projects.getProjectByConversationId("talk").finally(() => projects.dispose())];
    },
  },
];

test("an odd value in an answer spoils itself, and nothing else that the user keeps", async () => {
  // Links are made once the keys are proven, but Node doesn't find the bucket's name on this machine.
  const files = { objects: [], prefixes: [], isTruncated: false, nextMarker: "", res: {} };
  vi.spyOn(OSS.prototype, "list").mockResolvedValue(files as never);
  onTestFinished(() => void vi.restoreAllMocks());
  const cloud = await SpoiltCloud.start();
  for (const projectId of ["tea", "coffee"]) {
    await callProcedure("createProject", { projectId, name: projectId, conversationId: "talk" });
    const upsert = { "package.zv.yaml": "name: tea\n", "flows/main/flow.zv.yaml": "title: Tea\n" };
    await callProcedure("updateProjectFiles", { projectId, upsert });
  }
  const items = [
    { ...secret, id: "s", kind: "secret" },
    { ...credential, metadata: { isUserDefined: true }, value: client },
  ];
  cloud.given.set("vaultlet", { vaultlets: items });
  const losses = [];
  for (const use of uses) {
    if (use.name === "a new secret") cloud.given.delete("vaultlet");
    losses.push(...(await cloud.findLosses(use)));
  }
  expect(losses).toEqual([]);
});
