import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import type { Bookmark, Case } from '../video';

export function getCases(
  _service: Service,
  _callback: Callback<[Case[]]>,
  _servers: readonly Server[],
): void {
  throw new Error('not built yet');
}
export function createCase(_service: Service, _callback: Callback<[Case]>, _newCase: Case): void {
  throw new Error('not built yet');
}
export function getBookmarks(
  _service: Service,
  _callback: Callback<[Bookmark[]]>,
  _servers: readonly Server[],
): void {
  throw new Error('not built yet');
}
export function createBookmark(
  _service: Service,
  _callback: Callback<[Bookmark]>,
  _bookmark: Bookmark,
): void {
  throw new Error('not built yet');
}
