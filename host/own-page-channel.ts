import type { HostChannel, Sender, Shell } from "./shell/shell";

/**
 * Hears only the main frame of the application's own page in the application's own window. A frame inside it, or a window
 * that it has opened, is a stranger.
 */
export function ownPageChannel(shell: Shell): HostChannel {
  const isOwn = ({ windowId, isMainFrame, origin }: Sender) =>
    isMainFrame && origin === shell.pageOrigin && shell.windows().some(({ id }) => id === windowId);
  const { channel } = shell;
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
