/**
 * Goes along on every journey through the mobile client and looks at its panels. Each picture must be that of the camera whose
 * name the panel bears, and a live one must move or have words over it. What isn't so is an error of the page, by which any
 * journey fails.
 */
import { maxBy } from 'es-toolkit';
import { CLIP_FRAMES } from '../../demo/clips/clips';
import { readFrameNumber } from '../../demo/frameNumbers';
import { readFrameOwner } from '../../demo/frameOwners';
import type { NumberedCamera } from '../../demo/steering';

declare global {
  interface Window {
    /** Those of every web service that the page may reach. */
    numberedCameras: readonly NumberedCamera[];
    /** The last frame that was seen of each camera under its name, live or recorded, of whichever of its streams. */
    seenFrames: Record<string, number>;
  }
}

type Picture = HTMLCanvasElement | HTMLVideoElement;
type Frame = { number: number; cameras: readonly NumberedCamera[] };

/** Milliseconds between two looks. */
const INTERVAL = 250;

/**
 * So many looks in a row must find the same fault. They wait for the frames of the page, so whatever holds up the client holds
 * them up as well: three seconds after the last picture, it has words for any reason that there may be.
 */
const PATIENCE = { wrong: 2, still: 24 };

/** From here on, ids are those of digital-PTZ views, which don't tell their camera. */
const FIRST_VIEW = 9001;

const { numberedCameras } = window;
const reader = document.createElement('canvas').getContext('2d', { willReadFrequently: true });

/** The cameras whose frame has these squares. H.264 has the number alone. */
function findCameras(number: number, { recorder, camera }: ReturnType<typeof readFrameOwner>) {
  const onRecorder = numberedCameras.filter((known) => known.recorder === recorder);
  if (camera >= FIRST_VIEW && onRecorder.length > 0) return onRecorder;
  const named = onRecorder.filter((known) => known.camera === camera);
  if (named.length > 0) return named;
  const first = Math.floor(number / CLIP_FRAMES) * CLIP_FRAMES;
  return numberedCameras.filter(({ firstNumber }) => firstNumber === first);
}

/** Players hold the whole picture, however little of it is seen. One that came with half the lines may be stretched. */
function readFrame(picture: Picture): Frame | undefined {
  const [width, height] =
    picture instanceof HTMLVideoElement
      ? [picture.videoWidth, picture.videoHeight]
      : [picture.width, picture.height];
  if (!reader || width === 0 || height === 0) return undefined;
  for (const lines of [height, height / 2]) {
    const read = Math.ceil((width / 64) * 3);
    Object.assign(reader.canvas, { width, height: read });
    reader.drawImage(picture, 0, 0, width, lines);
    const pixels = { width, height: lines, data: reader.getImageData(0, 0, width, read).data };
    const number = readFrameNumber(pixels);
    const cameras = findCameras(number, readFrameOwner(pixels));
    if (cameras.length > 0) return { number, cameras };
  }
  return undefined;
}

/** What a camera reports follows its name. */
const isNamed = (label: string, { name }: NumberedCamera) => label === name || label.startsWith(`${name}, `);

/** A further stream goes by the name of its camera. */
const isShownAs = (label: string, { recorder, camera, parent }: NumberedCamera) =>
  numberedCameras
    .filter((known) => known.recorder === recorder && [camera, parent].includes(known.camera))
    .some((known) => isNamed(label, known));

/** What is wrong with a picture if it stays like that, and after how many looks. */
function suspect(picture: Picture): { text: string; patience: number } | undefined {
  const player = picture.parentElement?.parentElement;
  const button = player?.parentElement?.querySelector(':scope > * > button[data-slot]');
  const label = button?.getAttribute('aria-label') ?? 'A panel without a name';
  // A further stream may be called as its camera is, and more.
  const named = maxBy(
    numberedCameras.filter((known) => isNamed(label, known)),
    ({ name }) => name.length,
  );
  const frame = readFrame(picture);
  const camera = frame?.cameras.find((one) => isShownAs(label, one));
  if (frame && named && !camera) {
    // Another journey of this run may have had the same recorder.
    const names = [...new Set(frame.cameras.map(({ name }) => name))].join(' or ');
    return { text: `"${named.name}" shows ${names}.`, patience: PATIENCE.wrong };
  }
  if (frame && camera) window.seenFrames[named?.name ?? camera.name] = frame.number;
  const isRecorded = document.querySelector('[role="slider"]') !== null; // the timeline
  if (isRecorded || player?.textContent) return undefined;
  const text = `"${named?.name ?? label}" stands still at ${frame?.number ?? 'a picture of nobody'}.`;
  return { text, patience: PATIENCE.still };
}

const suspicions = new WeakMap<Picture, { text: string | undefined; looks: number }>();
let isPaused = false;

function look(): void {
  setTimeout(() => requestAnimationFrame(look), INTERVAL);
  if (isPaused) return;
  for (const picture of document.querySelectorAll<Picture>(':is(canvas, video)[data-shown]')) {
    const { text, patience } = (picture.closest('[inert]') ? undefined : suspect(picture)) ?? {};
    const before = suspicions.get(picture);
    const looks = before && before.text === text ? before.looks + 1 : 1;
    suspicions.set(picture, { text, looks });
    if (looks === patience) reportError(new Error(text));
  }
}

window.seenFrames = {};
document.addEventListener('pause', () => {
  isPaused = true;
});
document.addEventListener('resume', () => {
  isPaused = false;
});
look();
