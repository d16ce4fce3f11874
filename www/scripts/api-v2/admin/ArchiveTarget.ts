import { archiveTargetType } from '../head/archiveTypes';
import type { Server } from '../Server';

/** How an archive is searched without its recorder. */
export class ArchiveSearchConfig {
  /** @param address that of the archive's search service */
  constructor(
    readonly enabled = false,
    readonly address = '',
    readonly username = '',
    readonly password = '',
  ) {}
}

/** A place to which a recorder copies its video. It holds a password, so it belongs into no log. */
export class ArchiveTarget {
  constructor(
    readonly server: Server,
    readonly id = 0,
    readonly enabled = false,
    /** One of `archiveTargetType`, or a kind that came later. */
    readonly type: number = archiveTargetType.none,
    readonly search = new ArchiveSearchConfig(),
  ) {}
}
