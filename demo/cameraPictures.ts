import { type ClipName, clips } from './clips/clips';
import { everySecondLine } from './pictures/everySecondLine';
import type { Frame, Pictures, StillOptions } from './pictures/Pictures';
import { headOf } from './ptzHeads';
import { defaultOsd, hasText } from './site/cameraSettings';
import type { Camera, Recorder } from './site/records';
import type { Owner } from './thumbnailOwners';

/** In pixels; the quality goes from 1 to 10. */
export type PictureSize = { width: number; height: number; quality: number };

/** One for all web services of a process, so that each picture is drawn once. Its threads end with the process. */
let pictures: Promise<Pictures> | undefined;

async function openPictures(): Promise<Pictures> {
  const { Pictures } = await import('./pictures/Pictures'); // too much to load for tests that never look
  return new Pictures();
}

/** Ends as soon as nothing is being loaded for the pictures: a test file that is over can load nothing more. */
export const picturesOpened = async (): Promise<void> => void (await pictures);

/** Whose a picture is, as numbered cameras tell it. */
const ownerOf = ({ id, isNumbered }: Camera, { id: recorder }: Recorder): Owner | undefined =>
  isNumbered ? { recorder, camera: id } : undefined;

function optionsOf(
  camera: Camera,
  recorder: Recorder,
  { width, height, quality }: PictureSize,
): StillOptions {
  const { scene, name, osd = defaultOsd, frameRate, isNumbered, hasHalfLines, sightAt } = camera;
  return {
    scene,
    name: hasText(osd) ? undefined : name, // clients write a line of their own over the picture
    width,
    height,
    sightAt: hasHalfLines ? () => everySecondLine(camera) : sightAt,
    quality: Math.min(95, 5 + 9 * quality),
    minutesEastOfGreenwich: recorder.minutesEastOfGreenwich,
    numberedRate: isNumbered ? frameRate : undefined,
    owner: ownerOf(camera, recorder),
  };
}

/** Only live pictures follow a mechanical camera: nobody remembers where it pointed. */
const liveOptionsOf = (camera: Camera, recorder: Recorder, size: PictureSize): StillOptions => {
  const head = headOf(camera);
  const options = optionsOf(camera, recorder, size);
  return head ? { ...options, sightAt: (time) => head.sightAt(time) } : options;
};

/** The picture of now, as a JPEG file. */
export async function drawLivePicture(
  camera: Camera,
  recorder: Recorder,
  size: PictureSize,
): Promise<Buffer> {
  pictures ??= openPictures();
  return (await pictures).still(liveOptionsOf(camera, recorder, size));
}

/** What a camera has recorded at a moment, as a JPEG file. */
export async function drawPicture(
  camera: Camera,
  recorder: Recorder,
  time: Date,
  size: PictureSize,
): Promise<Buffer> {
  pictures ??= openPictures();
  return (await pictures).still({ ...optionsOf(camera, recorder, size), time: time.getTime() });
}

/** One frame of a camera's clip, as a JPEG file of that one's size. */
export async function drawFrameOfClip(
  name: ClipName,
  index: number,
  camera: Camera,
  recorder: Recorder,
): Promise<Buffer> {
  pictures ??= openPictures();
  const { pictureOfClip } = await import('./clips/pictureOfClip');
  return (await pictures).draw({
    ...pictureOfClip(clips[name], index, 80),
    owner: ownerOf(camera, recorder),
  });
}

/** Milliseconds for which a web service keeps a thumbnail. */
const THUMBNAIL_AGE = 60_000;

/**
 * The small picture of a camera in a list. The caption would be too small to read, and without it all cameras of a
 * scene share one drawing: thousands of thumbnails cost little more than a dozen.
 */
export async function drawThumbnail(camera: Camera, recorder: Recorder, size: PictureSize): Promise<Buffer> {
  pictures ??= openPictures();
  return (await pictures).still({
    ...optionsOf(camera, recorder, size),
    name: undefined,
    numberedRate: undefined,
    time: Math.floor((camera.signal?.lostAt ?? Date.now()) / THUMBNAIL_AGE) * THUMBNAIL_AGE,
  });
}

/** Gives the live pictures of a camera, until the returned function is called. */
export function watchPictures(
  camera: Camera,
  recorder: Recorder,
  size: PictureSize,
  onFrame: (frame: Frame) => void,
): () => void {
  pictures ??= openPictures();
  const options = { ...liveOptionsOf(camera, recorder, size), frameRate: camera.frameRate };
  const watching = pictures.then((opened) => opened.watch(options, onFrame));
  return () => void watching.then((stop) => stop());
}
