import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { countOf, nameOf, recordsOf } from '../request/damagedReply';
import type { Servers, Service } from '../Service';
import { findById, sessionsOf } from '../server/find';
import { Tour, TourFolder, TourItem } from '../video';
import { type FolderReply, parseFolders } from './folders';

type TourListReply = {
  folders?: FolderReply | null;
  tours?: {
    name?: string;
    description?: string;
    folder_id?: ItemId;
    views?: { index: number; dwell: number; view: string }[];
  }[];
};

export function getTours(
  service: Service,
  callback: Callback<[Tour[], TourFolder[]]>,
  servers: Servers,
): void {
  const data = { s: sessionsOf(servers) };
  const read = (reply: TourListReply): [Tour[], TourFolder[]] => {
    const folders = parseFolders(reply.folders, TourFolder);
    const tours = recordsOf(listOf(reply.tours)).map(({ name, description, folder_id, views }) => {
      const steps = recordsOf(views).map(
        ({ index, dwell, view }) => new TourItem(countOf(index), Math.max(countOf(dwell), 0), nameOf(view)),
      );
      return new Tour(nameOf(name), findById(folders, folder_id), steps, nameOf(description), service);
    });
    return [tours, folders];
  };
  call(service, { path: urls.tours, data }, callback, read, {
    content: 'tours',
    list: 'tours',
  });
}
