/**
 * Runs in every document before its own code; its text is sent there, so it may use nothing from outside itself. By these
 * a document could tell any host what it knows: they ask hosts of which its content policy hears nothing.
 */
export function closeWaysOut(): void {
  for (const name of ["RTCPeerConnection", "webkitRTCPeerConnection"])
    Reflect.deleteProperty(globalThis, name);
}
