import { Camera } from '../../api-v2/video/Camera';
import { publish } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import type { PanelItem } from '../core/records';
import type { Cargo } from '../kit/drag/Cargo';

/** Whether a panel can do something with what is dragged over it. */
export function isWelcome(cargo: Cargo, index: PanelIndex, shown: PanelItem | undefined): boolean {
  if ('from' in cargo && cargo.from === index) return false;
  if (cargo.kind === 'panel') return (cargo.item ?? shown) !== undefined; // two empty ones have nothing to exchange
  if (cargo.kind === 'group') return cargo.group.items.length > 0;
  // A digital-PTZ view of a camera shows it as well.
  return cargo.kind !== 'camera' || !(shown instanceof Camera) || shown.sourceCamera !== cargo.camera;
}

/** Does with a panel what is meant by a drop on it. */
export function takeCargo(cargo: Cargo, index: PanelIndex, shown: PanelItem | undefined): void {
  if (cargo.kind === 'camera') publish('attachItemPanel', index, cargo.camera);
  else if (cargo.kind === 'map') publish('attachItemPanel', index, cargo.map);
  else if (cargo.kind === 'audioInput') publish('attachAudioInput', cargo.input);
  else if (cargo.kind === 'system') publish('populatePanelsFromServer', cargo.system);
  else if (cargo.kind === 'panel') publish('swapPanelItems', index, shown, cargo.from, cargo.item);
  else {
    const [first] = cargo.group.items;
    if (first) publish('attachGroupsPanels', [cargo.group], cargo.group, first, index);
  }
}
