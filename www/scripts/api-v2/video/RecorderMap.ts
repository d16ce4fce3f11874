import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import type { Service } from '../Service';
import type { MapItemInfo } from './mapItems';

/** A picture of a place with cameras, triggers and links to other maps on it. Published as `Map`. */
export class RecorderMap {
  /**
   * @param server the recorder that answers for the map as a whole
   * @param servers all recorders whose maps were merged into this one
   */
  constructor(
    public service: Service | null = null,
    public id: ItemId = '',
    public server: Server | null = null,
    public parentId: ItemId = '0',
    public name = 'Unnamed',
    public description = '',
    public items: readonly MapItemInfo[] = [],
    public servers: readonly Server[] = [],
  ) {}
}
