import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import type { Camera } from '../../api-v2/video/Camera';
import type { Group } from '../../api-v2/video/Group';
import type { View } from '../../api-v2/video/View';
import { getLoadedSystems } from '../state/queries';
import { findSystem } from './find';

/** Recorders number their cameras alike: the name of the system, where another one has a camera of the same name. */
export function findTellingSystem({ name, server }: Camera | AudioDevice): string | undefined {
  const isShared = getLoadedSystems().some(
    (system) => system.server.id !== server.id && system.cameras.some((camera) => camera.name === name),
  );
  return isShared ? server.name : undefined;
}

/** Says in the row of a view or group which system it begins with, where one of another system has the same name beside it. */
export function notePlace<Item extends View | Group>(
  item: Item,
  beside: readonly Item[],
): string | undefined {
  const [first] = item.items;
  const isShared = beside.some(
    ({ name, items }) => name === item.name && items[0]?.serverId !== first?.serverId,
  );
  const system = isShared && first && findSystem(first.serverId);
  return system ? `- ${system.server.name}` : undefined;
}
