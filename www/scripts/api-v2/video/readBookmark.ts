import type { ItemId } from '../ItemId';
import { listOf } from '../request/call';
import type { Server } from '../Server';
import { findBySession } from '../server/find';
import { IETF2Date } from '../util/dates';
import { Bookmark, BookmarkItem } from './Bookmark';

export type BookmarkReply = {
  name: string;
  guid: string;
  start: string;
  end: string;
  items?: { server: ItemId; id: ItemId; type: number }[];
  description?: string;
  size?: number;
  case?: string | null;
};

/** A bookmark as the web service gives it. Its items know their recorders only by the sessions of those given. */
export function readBookmark(reply: BookmarkReply, servers: readonly Server[]): Bookmark {
  const items = listOf(reply.items).map(
    ({ server, id, type }) => new BookmarkItem(findBySession(servers, server) ?? null, id, type),
  );
  const { name, guid, start, end, description, size } = reply;
  return new Bookmark(name, guid, IETF2Date(start), IETF2Date(end), items, description, size, reply.case);
}
