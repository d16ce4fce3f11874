import { ALL_FORMATS, BufferSource, EncodedPacketSink, Input } from 'mediabunny';

/** Where a frame stands in the file, in seconds from its start, and when it was taken, in milliseconds since 1970. */
export type SavedFrame = { place: number; taken: number; isKeyFrame: boolean };

/** What an exported video holds, in the order of its frames, and for how many seconds it plays. */
export async function readVideoFile(file: Uint8Array): Promise<{ duration: number; frames: SavedFrame[] }> {
  const input = new Input({ formats: ALL_FORMATS, source: new BufferSource(file) });
  const track = await input.getPrimaryVideoTrack();
  if (!track) throw new Error('The file holds no video.');
  const frames: SavedFrame[] = [];
  for await (const { timestamp, type, data } of new EncodedPacketSink(track).packets()) {
    frames.push({ place: timestamp, taken: timeIn(data), isKeyFrame: type === 'key' });
  }
  return { duration: await track.computeDuration(), frames };
}

/** The demo web service writes it as text, into user data of its own. */
function timeIn(frame: Uint8Array): number {
  const text = new TextDecoder('latin1').decode(frame);
  return Date.parse(text.match(/demo web service(.{24})/)?.[1] ?? '');
}
