/** "No content", "reset content" and "not modified". Browsers refuse to make such a reply with a body, however empty that is. */
const WITHOUT_BODY = [204, 205, 304];

/** The same reply. Calls back whenever some more of it has come. */
export function listenTo(response: Response, onArrival: () => void): Response {
  if (!response.body || WITHOUT_BODY.includes(response.status)) return response;
  const listener = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(part, output) {
      onArrival();
      output.enqueue(part);
    },
  });
  return new Response(response.body.pipeThrough(listener), response);
}
