/** Gives the page `streams`: from when to when each WebSocket has waited for its first message. */
Object.assign(
  window,
  (() => {
    const streams: { url: string; start: number; end: number }[] = [];
    return {
      streams,
      WebSocket: class extends WebSocket {
        constructor(url: string | URL, protocols?: string | string[]) {
          super(url, protocols);
          const start = performance.now();
          const note = () => streams.push({ url: `${url}`, start, end: performance.now() });
          this.addEventListener('message', note, { once: true });
        }
      },
    };
  })(),
);
