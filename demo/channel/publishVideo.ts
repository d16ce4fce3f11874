import { drawPicture, watchPictures } from '../cameraPictures';
import type { AccessUnit } from '../clips/accessUnits';
import { findSendingCamera } from '../findCamera';
import type { Site } from '../Site';
import { ClipFeed } from '../streams/ClipFeed';
import type { Visitor } from '../visitors';

export type PublishFrame = (args: readonly unknown[], blob: Buffer) => void;

/** None of the bits that tell why a frame was recorded. */
const NO_FLAGS = 0;

const START_CODE = Buffer.from([0, 0, 0, 1]);

/** Publishes the pictures of a camera, live or where a search stands, until the returned function is called. */
export function publishJpeg(site: Site, visitor: Visitor, id: string, publish: PublishFrame): () => void {
  const camera = findSendingCamera(visitor, new URLSearchParams({ camera: id }));
  const { width, height, quality = 8, frameRate } = camera;
  const size = { width, height, quality };
  const { recorder } = visitor;
  const tell = (time: number, jpeg: Buffer) => publish([id, new Date(time).toISOString(), NO_FLAGS], jpeg);
  const search = site.sessions.use(visitor.s)?.search;
  if (!search) return watchPictures(camera, recorder, size, ({ time, jpeg }) => tell(time, jpeg));

  let last: number | undefined;
  const timer = setInterval(async () => {
    const { time } = search;
    if (time === last) return;
    last = time;
    tell(time, await drawPicture(camera, recorder, new Date(time), size));
  }, 1000 / frameRate);
  return () => clearInterval(timer);
}

/** The same for the live H.264 of a camera that has any. */
export function publishH264(site: Site, visitor: Visitor, id: string, publish: PublishFrame): () => void {
  const { clip, h264Traits = [], signal } = findSendingCamera(visitor, new URLSearchParams({ camera: id }));
  if (!clip) return () => {};
  const isReady = () => signal?.lostAt === undefined;
  const send = ({ nalUnits, isKeyFrame }: AccessUnit, time: number) =>
    publish(
      [id, isKeyFrame, new Date(time).toISOString(), NO_FLAGS],
      Buffer.concat(
        nalUnits.flatMap((nalUnit) => [START_CODE, site.breaksH264 ? withoutPicture(nalUnit) : nalUnit]),
      ),
    );
  const feed = new ClipFeed(clip, h264Traits, { isReady, sendFrame: send });
  return () => feed.stop();
}

/** What announces the pictures stays whole, so that nobody can tell before the first of them. */
function withoutPicture(nalUnit: Buffer): Buffer {
  const isSlice = [1, 5].includes(nalUnit.readUInt8() & 0x1f);
  return isSlice ? Buffer.concat([nalUnit.subarray(0, 1), Buffer.alloc(nalUnit.length - 1, 0xff)]) : nalUnit;
}
