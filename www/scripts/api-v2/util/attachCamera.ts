import type { Camera } from '../video';

/**
 * Shows a camera in an image element, one frame after the other. The element itself says what comes next: its title
 * holds width, height and quality, its alternate text the id of a search, or -1 for the live picture.
 */
export function attachCamera(
  element: HTMLElement,
  camera: Camera,
  height: number,
  width: number,
  quality: number,
): void {
  const image = element instanceof HTMLImageElement ? element : addImage(element, `C${camera.id}`);
  image.title = [width, height, quality].join(';');
  image.alt = '-1';
  image.onload = () => {
    const [nextWidth = width, nextHeight = height, nextQuality = quality] = image.title
      .split(';')
      .map(Number);
    const searchId = image.alt === '-1' ? undefined : image.alt;
    image.src = camera.getFrame(nextWidth, nextHeight, nextQuality, searchId);
  };
  image.src = camera.getFrame(width, height, quality);
}

function addImage(element: HTMLElement, id: string): HTMLImageElement {
  const image = document.createElement('img');
  image.id = id;
  element.append(image);
  return image;
}
