/*
 * Asks for the cases of some recorders and turns each entry of the reply into a `Case` that points
 * to the caller's own recorder objects. The request takes one of two forms, depending on whether
 * the web service lies on another site.
 */
import { urls } from '../head/urls';
import { askForNewerList } from '../request/askForNewerList';
import type { Callback } from '../request/call';
import { getErrorText } from '../request/errorText';
import {
  listOf,
  needed,
  numberOf,
  type Read,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import { updateRequestForXss } from '../request/script';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { filterBySession, sessionsOf } from '../server/find';
import { Case } from '../video';

/**
 * The guid is the one part that an entry can't do without; the rest may be missing.
 */
export const caseRecord = recordOf({
  servers: listOf(textOf),
  guid: needed(textOf),
  name: textOf,
  description: textOf,
  /** How many there are. */
  bookmarks: numberOf,
});

export function getCases(service: Service, callback: Callback<[Case[]]>, servers: readonly Server[]): void {
  const read = (reply: Sent): [Case[]] => [
    readList(reply, 'cases', caseRecord).map((found) => readCase(found, servers)),
  ];
  const request = { path: urls.bookmarkCases, data: { s: sessionsOf(servers) } };
  // Across sites this list is only ever given as a script, whatever the version.
  const sent = service.isXss() ? updateRequestForXss(request, service) : request;
  askForNewerList(service, sent, callback, read, { explain: getErrorText });
}

/**
 * Keeps those of the given recorders whose session the case names. Asked for 0x1f and 0xc, a case
 * on 0x99 and 0xc gets the second alone; one that names no sessions gets an empty list.
 */
export const readCase = (found: Read<typeof caseRecord>, servers: readonly Server[]): Case =>
  new Case(
    filterBySession(servers, found.servers ?? []),
    found.guid,
    found.name,
    found.description,
    found.bookmarks,
  );
