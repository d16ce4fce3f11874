import type { Server } from '../Server';

/** A collection of bookmarks, kept on one or more recorders. */
export class Case {
  /** @param count the number of bookmarks */
  constructor(
    public servers: readonly Server[] = [],
    public guid = '',
    public name = '',
    public description = '',
    public count = 0,
  ) {}
}
