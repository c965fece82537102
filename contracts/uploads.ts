import { z } from "zod";

// A file goes up in parts: announced, each part sent to an address of its own, and put together again.

export const CreateUploadInput = z.object({
  filename: z.string().optional(),
  /** Without the dot; empty without one. */
  fileSuffix: z.string(),
  fileSize: z.int().nonnegative(),
});
export type CreateUploadInput = z.infer<typeof CreateUploadInput>;

export const CreatedUpload = z.object({
  uploadID: z.string(),
  key: z.string(),
  /** Bytes of each part but the last. */
  partSize: z.int(),
  totalParts: z.int(),
});
export type CreatedUpload = z.infer<typeof CreatedUpload>;

const upload = CreatedUpload.pick({ uploadID: true, key: true });

/** Parts are counted from 1. */
export const PartAddressesInput = upload.extend({ partNumbers: z.array(z.int().positive()) });
export type PartAddressesInput = z.infer<typeof PartAddressesInput>;

export const PartAddress = z.object({ partNumber: z.int(), uploadURL: z.string() });
export type PartAddress = z.infer<typeof PartAddress>;

export const CompleteUploadInput = upload.extend({
  /** In ascending order, each with the tag that its upload answered. */
  parts: z.array(z.object({ partNumber: z.int().positive(), etag: z.string() })),
});
export type CompleteUploadInput = z.infer<typeof CompleteUploadInput>;

export const CompletedUpload = z.object({ downloadURL: z.string() });
export type CompletedUpload = z.infer<typeof CompletedUpload>;

// A file that a run gets as an input goes the shorter way: its parts' addresses come at once, and nothing tells of the end.

export const BeginUploadInput = z.object({
  file_name: z.string(),
  /** Without the dot; empty without one. */
  file_extension: z.string(),
  size: z.int().nonnegative(),
});
export type BeginUploadInput = z.infer<typeof BeginUploadInput>;

export const BegunUpload = z.object({
  upload_id: z.string(),
  part_size: z.int(),
  total_parts: z.int(),
  /** By the numbers of the parts, from 1. */
  presigned_urls: z.record(z.string(), z.string()),
});
export type BegunUpload = z.infer<typeof BegunUpload>;

export const FileAddress = z.object({ url: z.string() });
export type FileAddress = z.infer<typeof FileAddress>;
