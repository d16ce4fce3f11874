import { triggerState } from '../head/states';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

/** A soft trigger: a named switch of a recorder. */
export class Trigger {
  constructor(
    public server: Server,
    public id: ItemId = '',
    public name = 'Unnamed Trigger',
    public state: number = triggerState.unknown,
  ) {}
}
