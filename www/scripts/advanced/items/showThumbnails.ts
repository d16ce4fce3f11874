/*
 * Watches the pointer over a tree and shows one thumbnail at a time for the camera row beneath it.
 * Each new row aborts the signal of the one before and gets a controller of its own, and that
 * signal runs through the wait, the request, the pauses and the removal of the box. Errors of a
 * showing end in the handler.
 */
import { handOf } from '@brinmoor/presses';
import { PATIENCE, readJpeg, request, sleep, stretchOf } from '@brinmoor/renderer/parts';
import { cameraThumbnailSizes } from '../../api-v2/head/mediaTypes';
import { Camera } from '../../api-v2/video/Camera';
import { _ } from '../core/texts';
import type { Tree } from '../kit/tree/Tree';

/** Milliseconds. */
const HOVER_TIME = 350;
const SHOWN_TIME = 3000;
const FADE_TIME = 200;

/** Pixels between the pointer and the left edge of the picture. */
const DISTANCE = 10;

/** Shows a small still picture of the camera on whose row the pointer rests. */
export function showThumbnails(tree: Tree): void {
  let row: Element | null = null;
  let leaving = new AbortController();
  const leave = () => {
    row = null;
    leaving.abort();
  };

  tree.node.addEventListener('pointerover', (event) => {
    const { target, clientX, buttons } = event;
    const reached = target instanceof Element ? target.closest('[role=treeitem]') : null;
    // The event also comes from each element inside a row. Without this check, moving from an icon
    // to the text would start the wait again.
    if (reached === row) return;
    leave();
    row = reached;
    // The row is noted by now, so letting go of a held button on it brings no picture; the pointer
    // has to leave the row first.
    if (!reached || handOf(event) === 'finger' || buttons !== 0) return;
    const camera = tree.itemAt(reached);
    if (!(camera instanceof Camera)) return;
    leaving = new AbortController();
    // It rejects when the pointer leaves, and then nothing is left to do.
    const { signal } = leaving;
    showThumbnail(camera, reached, clientX + DISTANCE, signal).catch(() => undefined);
  });
  tree.node.addEventListener('pointerleave', leave);
  // A press ends the picture but keeps the row, unlike `leave`, so the picture doesn't come back
  // while the pointer stays there.
  tree.node.addEventListener('pointerdown', () => leaving.abort());
}

/** Shows the picture after a moment, and rejects when the signal is aborted. */
async function showThumbnail(camera: Camera, row: Element, left: number, signal: AbortSignal): Promise<void> {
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
  signal.throwIfAborted();
  note.textContent = picture ? _('Not live') : _('Loading has failed');
  // The box with the failure note has no time limit: it stays until the signal is aborted.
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
  // With a stretch of 2, a picture of 176 by 72 gets the ratio 176 / 144, and is 144 high at its
  // width of 176.
  picture.style.aspectRatio = `${width / (height * stretchOf({ width, height }, camera.resolution ?? undefined))}`;
  return picture;
}

/** Below the row, or above it where the window ends. */
function placeBeside(row: Element, left: number, box: HTMLElement): void {
  const { top, bottom } = row.getBoundingClientRect();
  const fits = bottom + box.offsetHeight <= innerHeight;
  box.style.left = `${Math.min(left, innerWidth - box.offsetWidth)}px`;
  // Above a row that starts at 100, a box of 150 would begin at -50; it begins at 0 instead and
  // covers part of the row.
  box.style.top = `${fits ? bottom : Math.max(0, top - box.offsetHeight)}px`;
}
