/*
 * Asks a web service when the configuration of some recorders last changed, and hands back one
 * status for each readable entry, matched to a recorder by its session id.
 */
import { urls } from '../head/urls';
import { ask, type Callback, requireCallback } from '../request/call';
import { needed, readList, recordOf, type Sent, textOf, timeOf } from '../request/reading';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { sessionsOf } from '../server/find';

/** When the configuration of a recorder was last changed. */
export class ConfigUpdateStatus {
  constructor(
    readonly sessionId = '',
    /** Null when the recorder's answer names no readable time. */
    readonly lastUpdated: Date | null = new Date(),
  ) {}
}

const updateRecord = recordOf({ sessionId: needed(textOf), config: recordOf({ lastUpdated: timeOf }) });

export function getConfigUpdateStatus(
  service: Service,
  callback: Callback<[statuses: ConfigUpdateStatus[]]>,
  servers: readonly Server[],
): void {
  // Comes first, so that a missing callback shows before a request is made.
  requireCallback(callback);
  const request = { path: urls.configUpdateStatus, data: { s: sessionsOf(servers) } };
  // The null matters: an undefined time would set off the constructor's default, and a recorder
  // without a readable time would seem to have been changed just now.
  const read = (reply: Sent): [ConfigUpdateStatus[]] => [
    readList(reply, 'statuses', updateRecord).map(
      ({ sessionId, config }) => new ConfigUpdateStatus(sessionId, config?.lastUpdated ?? null),
    ),
  ];
  ask(service, request, callback, read, { content: 'statuses' });
}
