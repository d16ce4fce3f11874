/** What follows the pointer. */
export type DragImage = { moveTo(x: number, y: number): void; remove(): void };

/**
 * Shows what is dragged below the pointer: a pale copy of the element, held where it was pressed, or an image of its own,
 * held in its middle.
 */
export function createDragImage(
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
