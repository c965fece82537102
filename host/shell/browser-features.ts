/** What browsers do for us only when they are told. */
export const browserFeatures = [
  // Gives each sandboxed document a process of its own. In a common one an endless loop would stop all others.
  "IsolateSandboxedIframes:grouping/per-document",
  // No frame takes the keyboard by itself. A document from outside would read what one writes elsewhere in the window.
  "BlockingFocusWithoutUserActivation",
  // See page-files.ts.
  "ConnectionAllowlists",
].join();

/** A kind of picture that hardly anybody sends. Six of 4 KB that move end the page that shows them. */
export const unwantedFeature = "JXLImageFormat";
