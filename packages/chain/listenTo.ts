/** The same reply. Calls back whenever some more of it has come. */
export function listenTo(response: Response, onArrival: () => void): Response {
  const listener = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(part, output) {
      onArrival();
      output.enqueue(part);
    },
  });
  return response.body ? new Response(response.body.pipeThrough(listener), response) : response;
}
