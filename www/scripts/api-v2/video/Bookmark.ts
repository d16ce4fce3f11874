import { administer } from '../admin/administer';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import type { Server } from '../Server';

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

  /** Changes the name, the description and the times. */
  update(callback: Callback<[bookmark: Bookmark]>): void {
    administer(callback, (calls) => calls.updateBookmark(this, callback));
  }

  deleteBookmark(callback: Callback): void {
    administer(callback, (calls) => calls.deleteBookmark(this, callback));
  }

  /** Adds one more input to the bookmark, on its recorder and here. */
  addItem(callback: Callback<[bookmark: Bookmark]>, item: BookmarkItem): void {
    administer(callback, (calls) => calls.addBookmarkItem(this, callback, item));
  }

  deleteItem(callback: Callback<[bookmark: Bookmark]>, item: BookmarkItem): void {
    administer(callback, (calls) => calls.deleteBookmarkItem(this, callback, item));
  }
}
