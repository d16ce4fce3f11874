import { administer } from '../admin/administer';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Bookmark } from './Bookmark';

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

  /** Changes the name and the description. */
  update(callback: Callback<[changed: Case]>): void {
    administer(callback, (calls) => calls.updateCase(this, callback));
  }

  deleteCase(callback: Callback): void {
    administer(callback, (calls) => calls.deleteCase(this, callback));
  }

  getBookmarks(callback: Callback<[bookmarks: Bookmark[]]>): void {
    administer(callback, (calls) => calls.getBookmarksOfCase(this, callback));
  }
}
