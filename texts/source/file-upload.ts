/*
 * Words file uploading in English and Chinese: the hints, the list of uploaded files, and refusals
 * by size or type.
 */
import type { TextSource } from "../text-source";

/**
 * The unit belongs to the text, so {{maxSize}} is a bare number of megabytes: 20 gives "20MB",
 * while a count of bytes would mislead.
 */
export default {
  "fileUpload.fileTooLarge": {
    en: "File size cannot exceed {{maxSize}}MB",
    zh: "文件大小不能超过 {{maxSize}}MB",
  },
  "fileUpload.invalidFileType": {
    en: "Only {{types}} files are supported",
    zh: "仅支持 {{types}} 格式的文件",
  },
  "fileUpload.uploadFilesHint": {
    en: "Click or drag files to this area to upload",
    zh: "点击或拖拽文件到此区域上传",
  },
  "fileUpload.uploadMultipleDescription": { en: "Support multiple files upload", zh: "支持上传多个文件" },
  "fileUpload.showUploadedFiles": {
    en: "{{count}} files uploaded, click to view",
    zh: "已上传 {{count}} 个文件，点击查看",
  },
  "fileUpload.hideUploadedFiles": { en: "Hide file list", zh: "收起文件列表" },
  "fileUpload.reUpload": { en: "Re-upload", zh: "重新上传" },
} as const satisfies TextSource;
