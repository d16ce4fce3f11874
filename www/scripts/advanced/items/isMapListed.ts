import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { may } from '../state/rights';
import { findSystem } from './find';

/** Whether the user can see a map: one of the systems on it has to show its maps. An empty one is nobody's. */
export const isMapListed = ({ items }: RecorderMap): boolean =>
  items.length === 0 ||
  items.some(({ serverId }) => {
    const system = findSystem(serverId);
    return system !== undefined && may('listMaps', system.server);
  });
