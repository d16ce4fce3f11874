import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call } from '../request/call';
import { GENERAL_ERROR, getErrorText } from '../request/errorText';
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

  /** Adds one more input to the bookmark, on its recorder and here. */
  addItem(callback: Callback<[bookmark: Bookmark]>, item: BookmarkItem): void {
    const { server, id, type } = item;
    if (!server) {
      callback(new ResponseStatus(false, GENERAL_ERROR));
      return;
    }
    const data = {
      s: this.items.flatMap((present) => present.server?.sessionId ?? []),
      guid: this.guid,
      id,
      type,
      sessionId: server.sessionId,
      ...(this.caseId !== null && { case: this.caseId }),
    };
    const read = (): [Bookmark] => {
      this.items.push(item);
      return [this];
    };
    const request = { path: urls.bookmarkItems, method: 'POST', data } as const;
    call(server.service, request, callback, read, { explain: getErrorText });
  }
}
