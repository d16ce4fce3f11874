import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { countOf, nameOf, recordsOf } from '../request/damagedReply';
import { getErrorText } from '../request/errorText';
import { updateRequestForXss } from '../request/script';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { filterBySession, sessionsOf } from '../server/find';
import { Case } from '../video';

export type CaseReply = {
  servers?: ItemId[];
  guid: string;
  name: string;
  description?: string;
  /** How many there are. */
  bookmarks?: number;
};

export function getCases(service: Service, callback: Callback<[Case[]]>, servers: readonly Server[]): void {
  const read = ({ cases }: { cases?: CaseReply[] }): [Case[]] => [
    recordsOf(listOf(cases)).map((found) => readCase(found, servers)),
  ];
  const request = { path: urls.bookmarkCases, data: { s: sessionsOf(servers) } };
  // Across sites this list is only ever given as a script, whatever the version.
  const sent = service.isXss() ? updateRequestForXss(request, service) : request;
  call(service, sent, callback, read, { list: 'cases', explain: getErrorText });
}

export const readCase = (reply: CaseReply, servers: readonly Server[]): Case =>
  new Case(
    filterBySession(servers, listOf(reply.servers)),
    nameOf(reply.guid),
    nameOf(reply.name),
    nameOf(reply.description),
    countOf(reply.bookmarks),
  );
