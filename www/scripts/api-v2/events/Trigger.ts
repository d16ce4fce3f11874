import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

export const triggerState = { off: 0, on: 1, unknown: -1 } as const;

/** A soft trigger: a named switch of a recorder. */
export class Trigger {
  constructor(
    public server: Server,
    public id: ItemId = '',
    public name = 'Unnamed Trigger',
    public state: number = triggerState.unknown,
  ) {}
}
