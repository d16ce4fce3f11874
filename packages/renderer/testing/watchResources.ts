/*
 * Puts watched versions of timers, requests, pictures, sockets and decoders in place of the
 * browser's, and spies on object addresses and created elements. Each thing opened is listed with
 * a check that is run only when the returned function is called, so that one call tells the state
 * of that moment. Watching has to start before the renderer opens anything; the end of the test
 * restores the globals.
 */
import { onTestFinished, vi } from 'vitest';

/** Whether the renderer has called a watched function, by itself or through the line to each host. */
function isCalledByRenderer(): boolean {
  const callers = (new Error().stack ?? '').split('\n').slice(1);
  const caller = callers.find((line) => !/watchResources|node_modules|packages\/chain/.test(line)) ?? '';
  // `packages/renderer/timing/sleep.ts` counts as the renderer, but its `testing` and `page`
  // folders and files with `.test.` in their name don't.
  return /packages\/renderer\/(?!testing|page)/.test(caller) && !caller.includes('.test.');
}

/** Watches what the renderer opens during the running test. The returned function names what is still open. */
export function watchResources(): () => string[] {
  const opened: { name: string; isOpen: () => boolean }[] = [];
  const note = (name: string, isOpen: () => boolean) => isCalledByRenderer() && opened.push({ name, isOpen });
  // Copied before anything is replaced, so the watched versions can reach the real functions.
  // These need `window` as their `this`, hence `bind`, `call` and `apply` below.
  const real = { ...window };
  onTestFinished(() => void vi.unstubAllGlobals());

  for (const [set, clear] of [
    ['setTimeout', 'clearTimeout'],
    ['setInterval', 'clearInterval'],
    ['requestAnimationFrame', 'cancelAnimationFrame'],
  ] as const) {
    const pending = new Set<number>();
    const start: (run: (time: number) => void, delay?: number) => number = real[set].bind(window);
    vi.stubGlobal(set, (run: (time: number) => void, delay?: number) => {
      const id = start((time) => {
        // An interval stays pending after a run, until it is cleared.
        if (set !== 'setInterval') pending.delete(id);
        run(time);
      }, delay);
      pending.add(id);
      note(set, () => pending.has(id));
      return id;
    });
    vi.stubGlobal(clear, (id: number) => {
      pending.delete(id);
      real[clear].call(window, id);
    });
  }

  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) => {
    // Under way until the response arrives or the request fails. Reading the body afterwards isn't
    // counted.
    let isUnderWay = true;
    note('request', () => isUnderWay);
    return real.fetch.apply(window, request).finally(() => {
      isUnderWay = false;
    });
  });

  vi.stubGlobal('createImageBitmap', async (jpeg: Blob) => {
    let bitmap: ImageBitmap | undefined;
    // Noted before the wait, while the caller is still on the stack. Until the bitmap is there, or
    // if decoding fails, it counts as not open.
    note('picture', () => Boolean(bitmap?.width)); // a closed one has no size
    bitmap = await (real.createImageBitmap as (jpeg: Blob) => Promise<ImageBitmap>).call(window, jpeg);
    return bitmap;
  });

  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor(address: string) {
        super(address);
        note('socket', () => this.readyState < this.CLOSING);
      }
    },
  );

  vi.stubGlobal(
    'VideoDecoder',
    class extends VideoDecoder {
      constructor({ output, error }: VideoDecoderInit) {
        const watched = (picture: VideoFrame) => {
          // The browser calls this, with no renderer on the stack, so the picture is listed
          // without asking `note`.
          opened.push({ name: 'picture', isOpen: () => picture.format !== null }); // a closed one has none
          output(picture);
        };
        super({ output: watched, error });
        note('decoder', () => this.state !== 'closed');
      }
    },
  );

  const created = vi.spyOn(URL, 'createObjectURL');
  const revoked = vi.spyOn(URL, 'revokeObjectURL');
  const elements = vi.spyOn(document, 'createElement');
  onTestFinished(() => void vi.restoreAllMocks());
  const isLoadedVideo = (element: unknown) =>
    element instanceof HTMLVideoElement && (element.isConnected || element.src);

  // Object addresses and video elements count whoever created them. A video is open while it is on
  // the page or still has a `src`.
  return () => [
    ...opened.filter(({ isOpen }) => isOpen()).map(({ name }) => name),
    ...created.mock.results
      .filter(({ value }) => !revoked.mock.calls.flat().includes(value))
      .map(() => 'object address'),
    ...elements.mock.results.filter(({ value }) => isLoadedVideo(value)).map(() => 'video element'),
  ];
}
