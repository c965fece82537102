import { WebSocket } from "ws";

type Answer = (text: string) => void;

/**
 * Brings answers to the page that asked, even when its socket broke meanwhile and it came back on another. A page counts
 * its requests up; one that was loaded again begins anew, and must not get answers to its predecessor's requests.
 */
export class PageAnswers {
  #lastId = 0;
  /** The newest socket of the page, and what waits for it. */
  #page: { socket: WebSocket; waiting: string[] } | undefined;

  /** Notes a request and answers how to answer it. */
  expect(id: number, socket: WebSocket): Answer {
    if (socket !== this.#page?.socket) {
      if (this.#page && id > this.#lastId) {
        this.#page.socket = socket;
        for (const text of this.#page.waiting.splice(0)) socket.send(text);
      } else {
        this.#page = { socket, waiting: [] };
      }
    }
    this.#lastId = id;
    const page = this.#page;
    return (text) => {
      const open = [socket, page?.socket].find((each) => each?.readyState === WebSocket.OPEN);
      if (open) open.send(text);
      else page?.waiting.push(text);
    };
  }
}
