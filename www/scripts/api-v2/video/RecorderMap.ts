import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { withFields } from '../request/mediaAddress';
import { encode } from '../request/Request';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { sessionsOf } from '../server/find';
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

  /** The address of the picture on which the items stand; the empty text without a web service. */
  getImageUrl(): string {
    if (!this.service) return '';
    // A recorder may build the id from the map's name, such as "Yard & Gate".
    const fields = { map: encode(`${this.id}`), legacy: false, s: sessionsOf(this.servers) };
    return withFields(this.service.url() + urls.map, fields, '&');
  }
}
