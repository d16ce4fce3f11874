/*
 * Puts a box with a still picture of a camera beside a row after a short wait, and takes it away
 * again a few seconds later. The wait, the request and the pauses share one signal, so a caller
 * ends the whole course by aborting it. The box is in the document before the picture has come,
 * and is placed again once the picture has changed its size.
 */
import { PATIENCE, readJpeg, request, sleep, stretchOf } from '@brinmoor/renderer/parts';
import { cameraThumbnailSizes } from '../../api-v2/head/mediaTypes';
import type { Camera } from '../../api-v2/video/Camera';
import { _ } from '../core/texts';

/** Milliseconds. */
const HOVER_TIME = 350;
const SHOWN_TIME = 3000;
const FADE_TIME = 200;

/** Shows the picture after a moment, and rejects when the signal is aborted. */
export async function showThumbnail(
  camera: Camera,
  row: Element,
  left: number,
  signal: AbortSignal,
): Promise<void> {
  await sleep(HOVER_TIME, signal);
  const box = document.createElement('div');
  box.className = 'thumbnailContainer';
  box.ariaHidden = 'true';
  const note = document.createElement('span');
  note.textContent = _('Loading…');
  box.append(note);
  document.body.append(box);
  signal.addEventListener('abort', () => box.remove());
  placeBeside(row, left, box);

  const picture = await load(camera, signal).catch(() => undefined);
  // An abort ends the load as well, and the catch above makes that look like a failed one. This
  // check tells the two apart, so that nothing more is done with a box that is gone.
  signal.throwIfAborted();
  note.textContent = picture ? _('Not live') : _('Loading has failed');
  if (!picture) return;
  box.prepend(picture);
  placeBeside(row, left, box);
  await sleep(SHOWN_TIME, signal);
  box.classList.add('fading');
  await sleep(FADE_TIME, signal);
  box.remove();
}

async function load(camera: Camera, signal: AbortSignal): Promise<HTMLImageElement | undefined> {
  const address = new URL(camera.getThumbnailUrl(cameraThumbnailSizes.size200x200), document.baseURI).href;
  const file = await request(address, { timeout: PATIENCE.silence, signal }, readJpeg);
  if (!file) return undefined;
  const picture = new Image();
  picture.src = URL.createObjectURL(file);
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src));
  const { naturalWidth: width, naturalHeight: height } = picture;
  picture.width = width;
  picture.style.aspectRatio = `${width / (height * stretchOf({ width, height }, camera.resolution ?? undefined))}`;
  return picture;
}

/** Below the row, or above it where the window ends. */
function placeBeside(row: Element, left: number, box: HTMLElement): void {
  const { top, bottom } = row.getBoundingClientRect();
  // In a window 800 high, a box of 150 under a row that ends at 700 would reach 850, so it goes
  // above the row.
  const fits = bottom + box.offsetHeight <= innerHeight;
  box.style.left = `${Math.min(left, innerWidth - box.offsetWidth)}px`;
  box.style.top = `${fits ? bottom : Math.max(0, top - box.offsetHeight)}px`;
}
