/** The only format of endless sound that browsers take piece by piece. */
const MP3 = 'audio/mpeg';
/** Seconds that a player gets ahead. Its room is limited, and a web service may send hours of a recording at once. */
const MOST_AHEAD = 60;

/** Whether `feedPlayer` can be used. */
export const canFeed = (): boolean => 'MediaSource' in window && MediaSource.isTypeSupported(MP3);

/**
 * Fetches MP3 that is sent as it is heard, and gives an address at which a player finds each piece as soon as it has come. One that
 * fetches it by itself takes 32 KB at a time, and stays as far behind: at 64 kbit/s, more than four seconds.
 *
 * @param onRefused called where a script may not fetch it, or there is none
 */
export function feedPlayer(
  player: HTMLMediaElement,
  address: string,
  signal: AbortSignal,
  onRefused: () => void,
): string {
  const source = new MediaSource();
  const own = URL.createObjectURL(source);
  const feed = async () => {
    URL.revokeObjectURL(own);
    source.duration = Infinity; // else Safari takes a buffer that has run dry for the end
    const buffer = source.addSourceBuffer(MP3);
    const { ok, body } = await fetch(address, { signal }).catch(() => new Response(null, { status: 404 }));
    if (signal.aborted) return;
    if (!ok || !body) {
      onRefused();
      return;
    }
    const reader = body.getReader();
    for (;;) {
      const { value } = await reader.read();
      if (!value) break;
      buffer.appendBuffer(value);
      await next(buffer, 'updateend');
      while (endOf(buffer) - player.currentTime > MOST_AHEAD) await next(player, 'timeupdate');
    }
    source.endOfStream();
  };
  source.addEventListener(
    'sourceopen',
    () => feed().catch(() => source.readyState === 'open' && source.endOfStream('network')),
    { once: true },
  );
  return own;
}

const next = (target: EventTarget, name: string) =>
  new Promise((resolve) => target.addEventListener(name, resolve, { once: true }));

const endOf = ({ buffered }: SourceBuffer): number =>
  buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;
