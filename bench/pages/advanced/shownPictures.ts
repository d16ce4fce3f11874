/**
 * Looks at all panels whenever the page is drawn. `shownPictures` counts the pictures that tell what they show, as those of the
 * test room do unless they are H.264, and has a sentence for each that stood in a panel of something else.
 */
import { readFrameOwner } from '../../../demo/frameOwners';

type Item = { id: string | number; server: { id: string | number }; sourceCamera?: { id: string | number } };
type Client = { controller: { state: { currentPanelItems: { items: (Item | -1)[] } } } };

const MAP_WIDTH = 2000;

/** What a picture shows, such as "20/3"; nothing where it doesn't tell. */
const reader = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });

function readPicture(picture: ImageBitmap): string | undefined {
  const { width } = picture;
  if (width === MAP_WIDTH) return 'a map';
  const height = Math.ceil((width / 64) * 3.5);
  if (!reader) return undefined;
  Object.assign(reader.canvas, { width, height });
  reader.drawImage(picture, 0, 0);
  const { recorder, camera } = readFrameOwner(reader.getImageData(0, 0, width, height));
  return `${recorder}/${camera}`;
}

const shown = new Map<CanvasRenderingContext2D['canvas'], string | undefined>();
const { drawImage, clearRect } = CanvasRenderingContext2D.prototype;

Object.assign(CanvasRenderingContext2D.prototype, {
  drawImage(this: CanvasRenderingContext2D, ...args: Parameters<typeof drawImage>) {
    const [picture] = args;
    drawImage.apply(this, args);
    // A panel that changes its size draws its own picture anew.
    if (!(picture instanceof OffscreenCanvas)) {
      shown.set(this.canvas, picture instanceof ImageBitmap ? readPicture(picture) : undefined);
    }
  },
  clearRect(this: CanvasRenderingContext2D, ...args: Parameters<typeof clearRect>) {
    clearRect.apply(this, args);
    shown.delete(this.canvas);
  },
});

/** Digital-PTZ views show the camera of which they are made. */
const FIRST_VIEW = 9001;
const VIEWED_CAMERA = 16;

const shownPictures = { count: 0, wrong: [] as string[] };

function nameOf(item: Item | -1 | undefined): string {
  if (!item || item === -1) return 'nothing';
  return item.sourceCamera ? `${item.server.id}/${item.sourceCamera.id}` : 'a map';
}

function look(): void {
  requestAnimationFrame(look);
  const { KZ } = window as unknown as { KZ?: Client };
  const items = KZ?.controller.state.currentPanelItems?.items;
  if (!items) return;
  for (const [index, panel] of [...document.querySelectorAll('.VideoPanel')].entries()) {
    const canvas = panel.querySelector('canvas');
    const picture = canvas?.checkVisibility() ? shown.get(canvas) : undefined;
    if (picture === undefined) continue;
    shownPictures.count += 1;
    const [recorder, camera] = picture.split('/');
    const owner = Number(camera) >= FIRST_VIEW ? `${recorder}/${VIEWED_CAMERA}` : picture;
    const name = nameOf(items[index]);
    if (owner !== name) shownPictures.wrong.push(`panel ${index} says ${name} and shows ${owner}`);
  }
}
requestAnimationFrame(look);

Object.assign(window, { shownPictures });
