import { dimensions2Cif } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../../api-v2';
import { LayoutTypes } from './LayoutTypes';

type Size = { width: number; height: number };

const isOneOf = (values: readonly number[], value: number) => values.includes(value);

export const frameIs2Cif = ({ height, width }: Size): boolean => dimensions2Cif(height, width);

/** Sizes whose pixels aren't square. */
const STRETCHED_TO_4X3: readonly { widths: readonly number[]; heights: readonly number[] }[] = [
  { widths: [640, 704, 720], heights: [240, 288, 480, 576] },
  { widths: [320, 352], heights: [240, 288] },
  { widths: [1280], heights: [1024] },
  { widths: [176], heights: [112, 120, 144] },
];

/** Pixels by which a height may differ from three quarters of its width. */
const TOLERANCE_4X3 = 16;

/** Whether a picture of this size was taken at 4:3, whatever its pixels say. The renderer has no need of it. */
export const dimensions4x3 = (height: number, width: number): boolean =>
  Math.abs(height - width * 0.75) <= TOLERANCE_4X3 ||
  STRETCHED_TO_4X3.some(({ widths, heights }) => isOneOf(widths, width) && isOneOf(heights, height));

/** The size at which a frame is drawn. */
export const frameRenderDimensions = (image: Size): Size => ({
  width: Math.floor(image.width),
  height: Math.floor(image.height) * (frameIs2Cif(image) ? 2 : 1),
});

/** The most of its height that a page gives to the video above its other content, unless it says otherwise. */
const MAX_SHARE_OF_HEIGHT = 0.8;

/** The size of the video on a page that shows other content below it: as wide as the page, at 4:3. */
export function getPageVideoContentSize({ width, height }: Size, maxShare = MAX_SHARE_OF_HEIGHT): Size {
  const videoHeight = Math.min(width * 0.75, height * maxShare);
  return { width: videoHeight === width * 0.75 ? width : (videoHeight * 4) / 3, height: videoHeight };
}

/** The smallest layout with a panel for each camera; nothing when there are more than any layout has. */
export const getLayoutForNumCameras = (count: number): KZWEB2.Layout | undefined =>
  LayoutTypes.find(({ length }) => length >= count);
