import type { TextSource } from "../../text-source";

/** What the host asks when a page that is to go has not finished its work. */
export default {
  uploading: {
    en: "Files are still being uploaded. What has not arrived yet will have to be uploaded again.",
    zh: "文件仍在上传。尚未上传完的文件需要重新上传。",
  },
  leave: { en: "Stop Uploading", zh: "停止上传" },
  stay: { en: "Keep Uploading", zh: "继续上传" },
} as const satisfies TextSource;
