import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

export const bookmarkItemTypes = { camera: 0, audio: 1, serial: 2, event: 3 } as const;

/** One bookmarked input. */
export class BookmarkItem {
  /** @param server null when the web service named a recorder that wasn't asked for */
  constructor(
    readonly server: Server | null,
    readonly id: ItemId,
    readonly type: number,
  ) {}
}

/** A marked stretch of recordings. */
export class Bookmark {
  /**
   * @param size in kilobytes
   * @param caseId the GUID of the case that holds the bookmark
   */
  constructor(
    public name: string,
    public guid: string,
    public start: Date | null,
    public end: Date | null,
    public items: BookmarkItem[],
    public description = '',
    public size = 0,
    public caseId: string | null = null,
  ) {}
}
