/** Files that show something when they are opened. A file of any other kind may run as a program. */
export const openableExtensions = new Set([
  ...["txt", "md", "log", "csv", "tsv", "json", "jsonl", "yaml", "yml", "xml", "pdf", "rtf", "epub"],
  ...["doc", "docx", "xls", "xlsx", "ppt", "pptx", "odt", "ods", "odp", "pages", "numbers", "key"],
  ...["ics", "vcf", "gpx", "kml", "geojson", "ipynb", "tex", "bib", "stl", "obj", "glb"],
  ...["png", "jpg", "jpeg", "gif", "webp", "bmp", "tif", "tiff", "ico", "avif", "heic", "heif", "svg", "psd"],
  ...["mp3", "wav", "ogg", "oga", "opus", "flac", "aac", "m4a", "weba", "mid", "srt", "vtt"],
  ...["mp4", "m4v", "mov", "webm", "mkv", "avi", "mpeg", "mpg", "ogv", "3gp"],
  ...["zip", "tar", "gz", "tgz", "bz2", "xz", "7z", "rar", "zst"],
]);
