import { PATIENCE, readJpeg, request, takeTurn } from '@brinmoor/renderer/parts';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { getSearchClock } from '../../state/searched';
import type { Size } from '../letterbox';
import type { Still } from '../PanelMetadataManager';
import { frameSizeFor } from './frameSizeFor';

/** Milliseconds after which the panel says that a still is on its way. */
const LATE = 250;

type Task = {
  readonly camera: Camera;
  /** That of the panel. */
  readonly size: Size;
  /** Is called when the turn has come, and gives what is wanted by then, if anything. */
  readonly take: () => Still | undefined;
  readonly onLate: () => void;
  readonly signal: AbortSignal;
};

/** Fetches one recorded frame. Gives nothing where there is none, or when nobody wants it any more, and rejects when it can't be had. */
export async function fetchStill({
  camera,
  size,
  take,
  onLate,
  signal,
}: Task): Promise<ImageBitmap | undefined> {
  const late = setTimeout(() => signal.aborted || onLate(), LATE);
  let endTurn = () => {};
  try {
    endTurn = await takeTurn(camera.server.service.url(), signal);
    const wanted = take();
    if (!wanted) return undefined;
    const { metadata, time } = wanted;
    const { quality, share } = readSelectors();
    const { width, height } = frameSizeFor(camera, size, share);
    const instant = getSearchClock().instantOf(time);
    const address = metadata.getFrameAtTime(camera, instant, width, height, quality);
    if (!address) return undefined;
    const jpeg = await request(address, { timeout: PATIENCE.silence, signal }, readJpeg).finally(endTurn);
    const picture = jpeg && (await createImageBitmap(jpeg));
    // Some web services have a picture of one pixel for times without any.
    return picture && picture.width > 1 ? picture : undefined;
  } finally {
    endTurn();
    clearTimeout(late);
  }
}

/** What the selectors of the tool bar say. They answer at once. */
function readSelectors(): { quality: number; share: number } {
  const wish = { quality: 0, size: 100 };
  const life = new AbortController();
  subscribe(
    'rangeSelectorValue',
    (name, value) => {
      wish[name] = value;
    },
    life.signal,
  );
  publish('getRangeSelectorValue', 'quality');
  publish('getRangeSelectorValue', 'size');
  life.abort();
  return { quality: wish.quality, share: wish.size };
}
