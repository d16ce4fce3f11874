import type { ItemId } from '../ItemId';

/** A stored position that a camera can be sent to. */
export class PtzPreset {
  constructor(
    readonly id: ItemId = '',
    readonly name = 'Undefined',
  ) {}
}
