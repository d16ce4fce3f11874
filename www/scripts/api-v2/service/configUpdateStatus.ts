import { urls } from '../head/urls';
import { type Callback, call, listOf, requireCallback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { sessionsOf } from '../server/find';
import { IETF2Date } from '../util/dates';

/** When the configuration of a recorder was last changed. */
export class ConfigUpdateStatus {
  constructor(
    readonly sessionId = '',
    /** Null when the recorder's answer names no readable time. */
    readonly lastUpdated: Date | null = new Date(),
  ) {}
}

type ConfigUpdateReply = { statuses?: { sessionId: string; config?: { lastUpdated?: string } }[] };

export function getConfigUpdateStatus(
  service: Service,
  callback: Callback<[statuses: ConfigUpdateStatus[]]>,
  servers: readonly Server[],
): void {
  requireCallback(callback);
  const request = { path: urls.configUpdateStatus, data: { s: sessionsOf(servers) } };
  const read = ({ statuses }: ConfigUpdateReply): [ConfigUpdateStatus[]] => [
    listOf(statuses).map(
      ({ sessionId, config }) => new ConfigUpdateStatus(sessionId, IETF2Date(config?.lastUpdated)),
    ),
  ];
  call(service, request, callback, read, { content: 'statuses' });
}
