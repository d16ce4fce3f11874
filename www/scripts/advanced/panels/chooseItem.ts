import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { MapItem } from './map/MapItem';
import type { ShownItem, ShownItemConfig } from './ShownItem';
import { PolledJpegItem } from './video/PolledJpegItem';
import { ThumbnailItem } from './video/ThumbnailItem';

/** Makes what draws an item, by its kind and by what the browser and the web service can do. */
export function chooseItem(config: ShownItemConfig): ShownItem {
  const { item } = config;
  if (item instanceof Camera) return new PolledJpegItem({ ...config, item });
  if (item instanceof RecorderMap) return new MapItem({ ...config, item });
  return new ThumbnailItem({ ...config, item });
}
