import { LateItem } from './LateItem';
// Several of them need it, with much of the renderer. In files of their own, these would weigh more and take more requests.
import './video/frameSizeFor';

/** What draws the items of panels. The list of systems, which a newcomer sees, is quicker without it. */

export const PolledJpegItem = LateItem.from(
  async () => (await import('./video/PolledJpegItem')).PolledJpegItem,
);
export const MapItem = LateItem.from(async () => (await import('./map/MapItem')).MapItem);
export const ThumbnailItem = LateItem.from(async () => (await import('./video/ThumbnailItem')).ThumbnailItem);
export const SocketJpegItem = LateItem.from(
  async () => (await import('./video/SocketJpegItem')).SocketJpegItem,
);
export const SocketH264Item = LateItem.from(
  async () => (await import('./video/SocketH264Item')).SocketH264Item,
);
