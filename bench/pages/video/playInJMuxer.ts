import script from 'jmuxer?url';

// Bundled, it would ask for a module of Node.js.
await import(/* @vite-ignore */ script);

/** The package has no types, and gives itself to the page as a global. */
declare const JMuxer: new (options: object) => { feed(data: { video: Uint8Array }): void };

/** What sixteen cameras are measured against: a general player of H.264, set for the least delay. */
export function playInJMuxer(node: HTMLVideoElement | null, address: string, fps: number): void {
  const ready = new Promise<InstanceType<typeof JMuxer>>((resolve) => {
    const options = { node, mode: 'video', fps, flushingTime: 0, maxDelay: 200, live: true };
    const player = new JMuxer({ ...options, onReady: () => resolve(player) });
  });
  const socket = new WebSocket(address);
  socket.binaryType = 'arraybuffer';
  socket.onmessage = async ({ data }) => (await ready).feed({ video: new Uint8Array(data) });
}
