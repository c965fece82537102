/**
 * Runs in every document before its own code; its text is sent there, so it may use nothing from outside itself. By a call a
 * document could tell any host what it knows: its content policy hears nothing of that. And who may choose a colour gets the
 * mouse on the whole screen; where there is no screen, the program ends.
 */
export function closeWaysOut(): void {
  const isFrame = globalThis.parent !== globalThis.self;
  for (const name of ["RTCPeerConnection", "webkitRTCPeerConnection", isFrame && "EyeDropper"])
    if (name) Reflect.deleteProperty(globalThis, name);
  if (!isFrame) return;
  // The browser tells the page each time that a frame names itself or stops loading, and a loop of that stops the page.
  const value: unknown = Reflect.get(globalThis, "name");
  Object.defineProperty(globalThis, "name", { value, writable: true, configurable: true });
  globalThis.stop = () => {};
}
