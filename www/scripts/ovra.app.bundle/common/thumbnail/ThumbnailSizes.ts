/*
 * Ties the size at which a thumbnail is shown to the size that is asked of the web service. They
 * differ for 48, which asks for 80x80 and is shown smaller.
 */
import * as KZWEB2 from '../../../api-v2';

/** How large a thumbnail is shown, in pixels. */
export const ThumbnailSizes = { Size48: '48', Size80: '80', Size128: '128', Size200: '200' } as const;

export type ThumbnailSize = (typeof ThumbnailSizes)[keyof typeof ThumbnailSizes];

type Thumbnail = {
  /** The size to ask the web service for. */
  thumbnail: string;
  dimensions: { height: number; width: number };
};

const { size80x80, size128x128, size200x200 } = KZWEB2.cameraThumbnailSizes;

/**
 * The Record type demands an entry for each size. One above 200 would also need a higher
 * MOST_PIXELS in fetchThumbnail, which shrinks larger pictures.
 */
export const ThumbnailSizeToKZWEBMap: Readonly<Record<ThumbnailSize, Thumbnail>> = {
  [ThumbnailSizes.Size48]: { thumbnail: size80x80, dimensions: { height: 48, width: 48 } },
  [ThumbnailSizes.Size80]: { thumbnail: size80x80, dimensions: { height: 80, width: 80 } },
  [ThumbnailSizes.Size128]: { thumbnail: size128x128, dimensions: { height: 128, width: 128 } },
  [ThumbnailSizes.Size200]: { thumbnail: size200x200, dimensions: { height: 200, width: 200 } },
};
