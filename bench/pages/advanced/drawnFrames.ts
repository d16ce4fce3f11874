/**
 * Remembers what is drawn into each panel. `readPanels()` tells for every visible one the camera and the number of its frame,
 * as those of the test room show them, and what the panel says; a panel without a picture has neither.
 */
import { readFrameNumber } from '../../../demo/frameNumbers';
import { readFrameOwner } from '../../../demo/frameOwners';

type Frame = { camera: number; number: number };

const reader = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });

function readFrame(picture: ImageBitmap): Frame | undefined {
  const { width } = picture;
  const height = Math.ceil((width / 64) * 3.5);
  if (!reader) return undefined;
  Object.assign(reader.canvas, { width, height });
  reader.drawImage(picture, 0, 0);
  const pixels = reader.getImageData(0, 0, width, height);
  // The squares come in parts of the whole picture's height.
  const whole = { width, height: picture.height, data: pixels.data };
  return { camera: readFrameOwner(pixels).camera, number: readFrameNumber(whole) };
}

const drawn = new Map<CanvasRenderingContext2D['canvas'], Frame | undefined>();
const { drawImage, clearRect } = CanvasRenderingContext2D.prototype;

Object.assign(CanvasRenderingContext2D.prototype, {
  drawImage(this: CanvasRenderingContext2D, ...args: Parameters<typeof drawImage>) {
    const [picture] = args;
    drawImage.apply(this, args);
    if (picture instanceof ImageBitmap) drawn.set(this.canvas, readFrame(picture));
  },
  clearRect(this: CanvasRenderingContext2D, ...args: Parameters<typeof clearRect>) {
    clearRect.apply(this, args);
    drawn.delete(this.canvas);
  },
});

const readPanels = () =>
  [...document.querySelectorAll<HTMLElement>('.VideoPanel')]
    .filter((panel) => panel.checkVisibility())
    .map((panel) => {
      const canvas = panel.querySelector('canvas');
      return { text: panel.textContent, ...(canvas && drawn.get(canvas)) };
    });

Object.assign(window, { readPanels });
