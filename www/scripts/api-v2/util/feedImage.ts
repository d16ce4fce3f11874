/** Milliseconds until a frame that has failed is asked for again, or an image looked for that nobody could see. */
export const PAUSE = 1000;

/** Milliseconds after which a live frame is asked for that nobody sees: without any, the log-in may end. */
const UNSEEN_PERIOD = 60_000;

/** Seconds that a frame may take, at least and at most. */
const SHORTEST = 10;
const LONGEST = 60;

/**
 * How long the frames of one picture may take: a web service that hangs neither sends nor refuses them. A slow network needs more
 * time than that, so each frame has twice what the last one took, or was given in vain.
 */
export class FrameLimit {
  #seconds = SHORTEST;
  #askedAt: number | undefined;
  #lastAskedAt = Number.NEGATIVE_INFINITY;

  /** Gives the seconds after which the frame that is asked for now is to be given up. */
  begin(): number {
    this.#askedAt = performance.now();
    this.#lastAskedAt = this.#askedAt;
    return this.#seconds;
  }

  /** The frame has come, was refused, or was given up. */
  end(): void {
    if (this.#askedAt === undefined) return;
    const taken = (performance.now() - this.#askedAt) / 1000;
    this.#askedAt = undefined;
    this.#seconds = Math.min(Math.max(2 * taken, SHORTEST), LONGEST);
  }

  /** Whether the next live frame has time, since nobody sees its page. That may lie in another window than the script. */
  isUnseen({ hidden } = document): boolean {
    return hidden && performance.now() - this.#lastAskedAt < UNSEEN_PERIOD;
  }
}

/** The address of no picture. A browser keeps the last one while another loads, but not once that has failed. */
export const NO_PICTURE = 'data:,';

type Size = readonly [width: number, height: number, quality: number];

/**
 * Shows one frame after the other in an image element, for as long as the page has it. The element itself says what comes next:
 * its title holds width, height and quality, its alternative text the id of a search, or -1 for the live picture.
 *
 * @param element the image, or where a new one belongs
 */
export function feedImage(
  element: HTMLElement,
  cameraId: unknown,
  size: Size,
  getAddress: (...frame: [...Size, searchId?: string]) => string,
): void {
  const image = element instanceof HTMLImageElement ? element : addImage(element, `C${cameraId}`);
  const limit = new FrameLimit();
  let timer = 0;
  let wasInPage = false;

  const goOnIn = (pause: number, act = showNext) => {
    clearTimeout(timer);
    timer = window.setTimeout(goOn, pause, new WeakRef(act));
  };
  const ask = () => {
    const given = image.title.split(';').map(Number);
    const [width = size[0], height = size[1], quality = size[2]] = given;
    const searchId = image.alt === '-1' ? undefined : image.alt;
    image.src = getAddress(width, height, quality, searchId) || NO_PICTURE; // a camera may have pictures later
    goOnIn(limit.begin() * 1000, giveUp);
  };
  /** What is still seen would pass for the present. The next frame follows as after any that has failed. */
  const giveUp = () => {
    limit.end();
    if (image.onload === showNext && image.getAttribute('src')) image.src = NO_PICTURE;
  };
  const showNext = () => {
    limit.end();
    if (image.onload !== showNext || !image.getAttribute('src')) return; // the page has put an end to it
    wasInPage ||= image.isConnected;
    const isUnseen = image.alt === '-1' && limit.isUnseen(image.ownerDocument);
    if (wasInPage === image.isConnected && !isUnseen) ask();
    else goOnIn(PAUSE); // it may come back, and would stand still then
  };

  image.title = size.join(';');
  image.alt = '-1';
  image.onload = showNext;
  // The page may have a handler of its own, such as for another picture in its place.
  image.addEventListener('error', () => {
    if (image.onload !== showNext) return;
    limit.end();
    goOnIn(PAUSE);
  });
  ask();
}

/** Knows the image only for as long as anybody else does, so that one that is gone for good can be forgotten. */
const goOn = (showNext: WeakRef<() => void>) => showNext.deref()?.();

function addImage(element: HTMLElement, id: string): HTMLImageElement {
  const image = document.createElement('img');
  image.id = id;
  element.append(image);
  return image;
}
