import { type Movement, onPress } from '../pointer/onPress';
import type { Cargo } from './Cargo';
import { type DropTarget, findDropTarget } from './dropTargets';
import { holdWithSpace, putBack } from './holdWithSpace';

/** What a press takes along. */
export type Load = {
  cargo: Cargo;
  /** What is dragged: its copy follows the pointer. When it leaves the page, the drag ends. */
  element: HTMLElement;
  /** Makes the image that follows the pointer in place of the copy. One that is on the page already stays where it is. */
  createImage?: () => HTMLElement;
  onStart?: () => void;
  /** Comes once, after the drop if there was one. */
  onEnd?: () => void;
};

type Options = {
  /** Fingers that go up or down scroll the element, and those that go sideways drag. */
  isInList?: boolean;
  signal?: AbortSignal;
};

/**
 * Lets the user drag what is in an element. `load` gets the pressed element and may find nothing to drag there; then what is
 * around may be dragged. The cargo goes to the drop target under the pointer, or to the one that has the focus when the space
 * bar, which picks up as well, is pressed once more.
 */
export function makeDragSource(
  element: HTMLElement,
  load: (pressed: Element) => Load | undefined,
  options: Options = {},
): void {
  const begin = (press: PointerEvent) => {
    const loaded = press.target instanceof Element ? load(press.target) : undefined;
    return loaded && drag(loaded, press);
  };
  onPress(element, begin, options);
  holdWithSpace(element, load, options.signal);
}

function drag({ cargo, element, createImage, onStart, onEnd }: Load, press: PointerEvent): Movement {
  const page = document.documentElement.classList;
  let image: DragImage | undefined;
  let aim: [Element, DropTarget] | undefined;

  const aimAt = (next: typeof aim) => {
    aim?.[0].classList.remove('dropTarget');
    next?.[0].classList.add('dropTarget');
    page.toggle('canDrop', next !== undefined);
    aim = next;
  };

  return {
    source: element,
    onStart: () => {
      putBack(); // the user has changed hands
      image = createDragImage(element, press, createImage);
      page.add('dragging');
      onStart?.();
    },
    onStep: ({ x, y }) => {
      image?.moveTo(x, y);
      aimAt(findDropTarget(x, y, cargo));
    },
    onEnd: (isDone) => {
      const target = aim?.[1];
      image?.remove();
      aimAt(undefined);
      page.remove('dragging');
      if (isDone) target?.onDrop(cargo);
      onEnd?.();
    },
  };
}

/** What follows the pointer. */
type DragImage = { moveTo(x: number, y: number): void; remove(): void };

/**
 * Shows what is dragged below the pointer: a pale copy of the element, held where it was pressed, or an image of its own,
 * held in its middle.
 */
function createDragImage(
  element: HTMLElement,
  press: { clientX: number; clientY: number },
  createImage?: () => HTMLElement,
): DragImage {
  const { left, top, width, height } = element.getBoundingClientRect();
  const image = createImage?.() ?? copyOf(element, width, height);
  image.classList.add('dragImage');
  image.ariaHidden = 'true';
  if (!image.isConnected) document.body.append(image);
  const held = createImage
    ? { x: image.offsetWidth / 2, y: image.offsetHeight / 2 }
    : { x: press.clientX - left, y: press.clientY - top };

  return {
    moveTo(x, y) {
      image.style.left = `${x - held.x}px`;
      image.style.top = `${y - held.y}px`;
    },
    remove: () => image.remove(),
  };
}

function copyOf(element: HTMLElement, width: number, height: number): HTMLElement {
  const copy = element.cloneNode(true) as HTMLElement;
  // The ids stay with the element, or others would find the copy in its place.
  for (const named of [copy, ...copy.querySelectorAll('[id]')]) named.removeAttribute('id');
  Object.assign(copy.style, { width: `${width}px`, height: `${height}px`, opacity: '0.25' });
  return copy;
}
