import type { Socket } from "./reconnecting-socket";

/** The client's end of a connection in tests. Who extends it decides when the service is there and what it answers. */
export abstract class FakeSocket implements Socket {
  onopen: Socket["onopen"] = null;
  onmessage: Socket["onmessage"] = null;
  onerror: Socket["onerror"] = null;
  onclose: Socket["onclose"] = null;
  readyState: Socket["readyState"] = 0;

  abstract send(text: string): void;

  /** The connection is lost. */
  break(): void {
    if (this.readyState === 3) return;
    this.readyState = 3;
    this.onclose?.call(null as never, { code: 1006, reason: "", wasClean: false } as CloseEvent);
  }

  close(): void {
    this.readyState = 3;
  }

  protected open(): void {
    this.readyState = 1;
    this.onopen?.call(null as never, new Event("open"));
  }

  protected deliver(text: string): void {
    this.onmessage?.call(null as never, new MessageEvent("message", { data: text }));
  }
}
