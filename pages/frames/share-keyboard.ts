// Leaves the keyboard to the document in which the user is. The page sees no press in here, so it is told, on a way that
// nothing else in this document can use; and when another document has taken the keyboard, it comes back by that way.
export {};

const { port1: page, port2: ofPage } = new MessageChannel();
const tellPress = page.postMessage.bind(page, "pressed");
parent.postMessage("keyboard", "*", [ofPage]);
addEventListener("pointerdown", ({ isTrusted }) => isTrusted && tellPress(), true);

const takeKeyboard = window.focus.bind(window);
let holder: EventTarget | undefined;
addEventListener("focusin", (event) => (holder = event.composedPath()[0]));
page.onmessage = () => {
  takeKeyboard();
  if (holder instanceof HTMLElement) holder.focus({ preventScroll: true });
};

// A terminal or a game that always wants the keyboard means no harm. It has it again after the next press.
const mayTake = () => document.hasFocus() || window.event instanceof MouseEvent;
for (const owner of [window, HTMLElement.prototype, SVGElement.prototype]) {
  const { value: take } = Object.getOwnPropertyDescriptor(owner, "focus")!;
  owner.focus = function (options?: FocusOptions) {
    if (mayTake()) (take as typeof owner.focus).call(this as HTMLElement & Window, options);
  };
}
