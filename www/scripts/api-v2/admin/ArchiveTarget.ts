import { archiveExpirationType, archiveTargetType } from '../head/archiveTypes';
import type { Server } from '../Server';

/** How a recorder copies its video to an archive. */
export class ArchiveUploadConfig {
  constructor(
    readonly address = '',
    readonly hasBookmarks = false,
    /** The part of the archive's space that the recorder may use. It always uses all of a cloud. */
    readonly percentToUse = 0,
    readonly username?: string,
    readonly password?: string,
    /** Where the recorder finds the archive among its own files. */
    readonly mountPoint?: string,
    /** Seconds of video. With less in the archive, the recorder raises an alarm. */
    readonly desiredContentAge?: number,
    /** One of `archiveExpirationType`. */
    readonly expirationType: number = archiveExpirationType.none,
    /** The age in seconds that belongs to it. */
    readonly expirationDuration?: number,
  ) {}
}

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

/** A place to which a recorder copies its video. It holds passwords, so it belongs into no log. */
export class ArchiveTarget {
  constructor(
    readonly server: Server,
    readonly id = 0,
    readonly enabled = false,
    /** One of `archiveTargetType`, or a kind that came later. */
    readonly type: number = archiveTargetType.none,
    readonly upload = new ArchiveUploadConfig(),
    readonly search = new ArchiveSearchConfig(),
  ) {}
}
