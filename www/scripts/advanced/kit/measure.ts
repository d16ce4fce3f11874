/** The size of an image by itself, however large it is shown; 0 x 0 until it has loaded. */
export function getImageDimensions(image: HTMLImageElement | ArrayLike<HTMLImageElement>): {
  height: number;
  width: number;
} {
  // Scripts of host pages also hand over a list that holds the image.
  const element = image instanceof HTMLImageElement ? image : image[0];
  return { height: element?.naturalHeight ?? 0, width: element?.naturalWidth ?? 0 };
}

let scrollWidth: number | undefined;

/** The width of a vertical scroll bar in pixels; 0 where it lies over the content. */
export function calculateScrollWidth(): number {
  if (scrollWidth !== undefined) return scrollWidth;
  const box = document.createElement('div');
  box.style.cssText = 'position: absolute; visibility: hidden; width: 100px; overflow-y: scroll';
  document.body.append(box);
  scrollWidth = box.offsetWidth - box.clientWidth;
  box.remove();
  return scrollWidth;
}
