// Answers each file, on the port sent with it, with its address.
addEventListener("message", ({ data, ports }: MessageEvent<Blob>) => {
  ports[0]!.postMessage(URL.createObjectURL(data));
});
