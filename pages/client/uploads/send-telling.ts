/** Answers without a body have to be built without one. */
const bodiless = [204, 205, 304];

/**
 * Sends as `fetch` does, without a sign of who sends it, and tells how many bytes have gone out so far: `fetch` says nothing
 * before all of them have. Outside a page it is all there is.
 */
export function sendTelling(onSent: (bytes: number) => void): typeof fetch {
  if (!globalThis.XMLHttpRequest) return fetch;
  return (url, { method = "GET", headers, body, signal } = {}) =>
    new Promise((resolve, reject) => {
      signal?.throwIfAborted();
      const request = new XMLHttpRequest();
      const abort = () => request.abort();
      request.open(method, url as string | URL);
      for (const [name, value] of new Headers(headers)) request.setRequestHeader(name, value);
      request.upload.onprogress = ({ loaded }) => onSent(loaded);
      request.onload = () => {
        const { status, statusText, responseText } = request;
        resolve(
          new Response(bodiless.includes(status) ? null : responseText, {
            status,
            statusText,
            headers: readHeaders(request.getAllResponseHeaders()),
          }),
        );
      };
      request.onerror = () => reject(new TypeError("Failed to fetch"));
      request.onabort = () => reject(signal?.reason as Error);
      request.onloadend = () => signal?.removeEventListener("abort", abort);
      signal?.addEventListener("abort", abort);
      request.send(body as XMLHttpRequestBodyInit);
    });
}

function readHeaders(text: string): [string, string][] {
  return Array.from(text.matchAll(/^([^:\r\n]+): *(.*?)\r?$/gm), ([, name, value]) => [name!, value!]);
}
