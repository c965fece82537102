const units = ["B", "KB", "MB", "GB"] as const;

/** A size for people: 1536 is "1.5 KB". */
export function formatFileSize(bytes: number): string {
  const step = Math.min(Math.floor(Math.log(Math.max(bytes, 1)) / Math.log(1024)), units.length - 1);
  return `${Math.round((bytes / 1024 ** step) * 10) / 10} ${units[step]}`;
}
