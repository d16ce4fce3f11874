import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import type { ShownItem, ShownItemConfig } from '../ShownItem';

/** Shows a map in a panel, with the cameras, soft triggers and further maps on it. */
export class MapItem implements ShownItem {
  constructor(readonly config: ShownItemConfig<RecorderMap>) {}

  setPosition(_height: number, _width: number, _top: number, _left: number): void {}

  item(): RecorderMap {
    return this.config.item;
  }

  uninitialize(): void {}
}
