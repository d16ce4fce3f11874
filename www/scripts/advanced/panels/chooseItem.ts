import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { mode } from '../core/types';
import { state } from '../state/state';
import { supportsWebSockets } from '../state/supportsWebSockets';
import type { Size } from './letterbox';
import { MapItem } from './map/MapItem';
import type { ShownItem, ShownItemConfig } from './ShownItem';
import { shouldUseH264 } from './shouldUseH264';
import { PolledJpegItem } from './video/PolledJpegItem';
import { SocketH264Item } from './video/SocketH264Item';
import { SocketJpegItem } from './video/SocketJpegItem';
import { ThumbnailItem } from './video/ThumbnailItem';

/** Makes what draws an item, by its kind and by what the browser and the web service can do. */
export function chooseItem(config: ShownItemConfig, panel: Size): ShownItem {
  const { item } = config;
  if (item instanceof Camera) return new (chooseVideo(item, panel))({ ...config, item });
  if (item instanceof RecorderMap) return new MapItem({ ...config, item });
  return new ThumbnailItem({ ...config, item });
}

/** Without a socket, as on the page itself, frames are asked for one by one. */
function chooseVideo(camera: Camera, panel: Size) {
  if (!supportsWebSockets()) return PolledJpegItem;
  return state.modes.main !== mode.search && shouldUseH264(camera, panel) ? SocketH264Item : SocketJpegItem;
}
