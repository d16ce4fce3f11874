import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import {
  idOf,
  listOf,
  numberOf,
  placeOf,
  type Reader,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Servers, Service } from '../Service';
import { findById, sessionsOf } from '../server/find';
import { Tour, TourFolder, TourItem } from '../video';
import { parseFolders } from './folders';

const stepRecord = recordOf({ index: placeOf, dwell: numberOf, view: textOf });

export const stepOf: Reader<TourItem> = (sent) => {
  const { index, dwell = 0, view } = stepRecord(sent) ?? {};
  return index === undefined ? undefined : new TourItem(index, Math.max(dwell, 0), view);
};

const tourRecord = recordOf({
  name: textOf,
  description: textOf,
  folder_id: idOf,
  views: listOf(stepOf),
});

export function getTours(
  service: Service,
  callback: Callback<[Tour[], TourFolder[]]>,
  servers: Servers,
): void {
  const data = { s: sessionsOf(servers) };
  const read = (reply: Sent): [Tour[], TourFolder[]] => {
    const folders = parseFolders(reply.folders, TourFolder);
    const tours = readList(reply, 'tours', tourRecord).map(
      ({ name, description, folder_id, views }) =>
        new Tour(name, findById(folders, folder_id), views, description, service),
    );
    return [tours, folders];
  };
  ask(service, { path: urls.tours, data }, callback, read, { content: 'tours' });
}
