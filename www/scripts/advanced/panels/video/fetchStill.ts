import { PATIENCE, readPicture, request } from '@brinmoor/renderer/parts';
import { cameraThumbnailSizes } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { followSelectors } from '../../core/followSelectors';
import type { Size } from '../letterbox';
import type { Still } from '../PanelMetadataManager';
import { frameSizeFor } from './frameSizeFor';

/** Milliseconds after which the panel says that a still is on its way. */
const LATE = 250;

type Task = {
  readonly camera: Camera;
  /** That of the panel. */
  readonly size: Size;
  /** Is called with each turn, and gives what is wanted by then, if anything. */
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
  const getAddress = () => {
    const wanted = take();
    if (!wanted) return undefined;
    const { quality, share } = readSelectors();
    const { width, height } = frameSizeFor(camera, size, share);
    return wanted.metadata.getFrameAtTime(camera, wanted.time, width, height, quality);
  };
  const place = camera.getThumbnailUrl(cameraThumbnailSizes.size200x200); // the next frame may be one of another search
  try {
    return await request(place, { timeout: PATIENCE.silence, signal, getAddress }, readPicture);
  } finally {
    clearTimeout(late);
  }
}

/** What the selectors of the tool bar say. They answer at once. */
function readSelectors(): { quality: number; share: number } {
  const wish = { quality: 0, size: 100 };
  const life = new AbortController();
  followSelectors((name, value) => {
    wish[name] = value;
  }, life.signal);
  life.abort();
  return { quality: wish.quality, share: wish.size };
}
