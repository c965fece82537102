import { z } from "zod";
import { JsonRecord, patch, Time } from "./fields";

const FilesVersion = z.int().min(0);

export const ProjectRecord = z.object({
  projectId: z.string(),
  userId: z.string(),
  name: z.string(),
  conversationId: z.string().optional(),
  /** The conversation in which the project's flow is written. */
  vibeConversationId: z.string().optional(),
  hidden: z.boolean().optional(),
  /** Grows by one with every update of the files. */
  filesVersion: FilesVersion.optional(),
  createdAt: Time,
  updatedAt: Time,
});
export type ProjectRecord = z.infer<typeof ProjectRecord>;

export const ProjectInput = z.object({
  projectId: z.string(),
  name: z.string(),
  conversationId: z.string().optional(),
  vibeConversationId: z.string().optional(),
  hidden: z.boolean().optional(),
});
export type ProjectInput = z.infer<typeof ProjectInput>;

export const ProjectPatch = patch(
  "project",
  z.object({
    name: z.string().optional(),
    conversationId: z.string().optional(),
    vibeConversationId: z.string().optional(),
    hidden: z.boolean().optional(),
    updatedAt: Time.optional(),
  }),
);

/** Text, or a JSON document as an object. */
const FileContent = z.union([z.string(), JsonRecord]);

export const ProjectFile = z.object({
  path: z.string(),
  /** An empty file may have none. */
  content: FileContent.nullish(),
  size: z.number(),
  createdAt: Time,
  updatedAt: Time,
});
export type ProjectFile = z.infer<typeof ProjectFile>;

/** Sent in the address, so the number arrives as text. Status 304 answers a version that is still current. */
export const ProjectFilesQuery = z.object({
  projectId: z.string(),
  filesVersion: z.coerce.number<number>().pipe(FilesVersion).optional(),
});

export const ProjectFilesUpdate = z.object({
  projectId: z.string(),
  /** Absent: no check. 0 or null: the files were never written. Otherwise the version they must have. */
  filesVersion: FilesVersion.nullish(),
  upsert: z.record(z.string(), FileContent).optional(),
  update: z.record(z.string(), JsonRecord).optional(),
  delete: z.array(z.string()).optional(),
});
export type ProjectFilesUpdate = z.infer<typeof ProjectFilesUpdate>;

export const ProjectFilesUpdateResult = z.object({ success: z.literal(true), filesVersion: FilesVersion });
export const ProjectFilesWithVersion = z.object({ files: z.array(ProjectFile), filesVersion: FilesVersion });
