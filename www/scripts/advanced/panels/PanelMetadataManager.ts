import type { Camera } from '../../api-v2/video/Camera';
import type { PanelIndex } from '../core/messages';

export type PanelMetadataConfig = {
  index: PanelIndex;
  item: Camera;
  renderingNode: HTMLElement;
  width: number;
  height: number;
};

/** Shows the recorded frame at the time to which the user moves the slider of a search, for one video item. */
export class PanelMetadataManager {
  constructor(readonly config: PanelMetadataConfig) {}

  setPosition(_height: number, _width: number): void {}

  uninitialize(): void {}
}
