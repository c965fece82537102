import type { HostChannel, Sender } from "./shell/shell";

/** Hears only the main frame of the application's own page. A frame inside it, or a page it has opened, is a stranger. */
export function ownPageChannel(channel: HostChannel, pageOrigin: string): HostChannel {
  const isOwn = ({ isMainFrame, origin }: Sender) => isMainFrame && origin === pageOrigin;
  return {
    handle: (name, answer) =>
      channel.handle(name, (value, sender) => {
        if (!isOwn(sender)) throw new Error("The host answers its own page only");
        return answer(value, sender);
      }),
    onMessage: (name, listener) =>
      channel.onMessage(name, (values, sender) => {
        if (isOwn(sender)) listener(values, sender);
      }),
    send: (windowId, name, ...values) => channel.send(windowId, name, ...values),
  };
}
