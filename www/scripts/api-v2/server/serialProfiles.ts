import { SerialCaseSensitivity, SerialProfile, SerialProfileMarkers } from '../events';
import { fontMembers, readFont } from '../events/readFont';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import {
  flagOf,
  idOf,
  needed,
  numberOf,
  type Read,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';

const profileRecord = recordOf({
  id: needed(idOf),
  name: textOf,
  /** Seconds. */
  retention: numberOf,
  display: recordOf(fontMembers),
  caseSensitivity: recordOf({
    transmissionMarkers: flagOf,
    keywords: flagOf,
    masks: flagOf,
    replacements: flagOf,
    rules: flagOf,
  }),
  markers: recordOf({ type: numberOf, start: textOf, end: textOf }),
});

export function getSerialProfiles(server: Server, callback: Callback<[SerialProfile[]]>): void {
  const read = (reply: Sent): [SerialProfile[]] => [
    readList(reply, 'profiles', profileRecord).map((profile) => readProfile(profile, server)),
  ];
  ask(server.service, { path: urls.serialProfiles, data: { s: server.sessionId } }, callback, read);
}

const readProfile = (
  { id, name = '', retention, display, caseSensitivity: letters, markers }: Read<typeof profileRecord>,
  server: Server,
): SerialProfile =>
  new SerialProfile(
    server,
    id,
    name,
    readFont(display ?? {}),
    new SerialCaseSensitivity(
      letters?.transmissionMarkers,
      letters?.keywords,
      letters?.masks,
      letters?.replacements,
      letters?.rules,
    ),
    new SerialProfileMarkers(markers?.type, markers?.start, markers?.end),
    retention,
  );
