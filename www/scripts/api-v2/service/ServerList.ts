import { urls } from '../head/urls';
import { readPermissions } from '../permissions/readPermissions';
import { ask, type Callback } from '../request/call';
import { getErrorText } from '../request/errorText';
import type { FailedRequest } from '../request/Request';
import {
  flagOf,
  idOf,
  listOf,
  needed,
  numberOf,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import { Server } from '../Server';
import type { Service } from '../Service';
import { processServerDetails } from '../server/ServerDetailInfo';

const serverRecord = recordOf({
  id: needed(idOf), // no request could name the others
  name: textOf,
  login: flagOf,
  canAutoLogin: flagOf,
  managedFeatures: listOf(numberOf),
  licenseInfo: recordOf({ macAddress: textOf }),
});

/** The recorders behind a web service, each of them one object for good. */
export class ServerList {
  /** By id. One that drops out of the list stays, since it may come back while its session lives on. */
  readonly #known = new Map<string, Server>();

  constructor(readonly service: Service) {}

  ask(callback: Callback<[servers: Server[]]>): void {
    const request = { path: urls.getServerList, data: { output: 'json' }, rank: 'load' } as const;
    const read = (reply: Sent) => this.#take(reply);
    ask(this.service, request, callback, read, { content: 'list', explain });
  }

  /** Reads the whole list before it changes anything, so that an unreadable one changes nothing. */
  #take(reply: Sent): [servers: Server[]] {
    const listed = readList(reply, 'list', (element) => readServer(this.service, element));
    this.service.csrf = flagOf(reply.CSRF) ?? this.service.csrf;
    return [[...new Set(listed.map((server) => this.#keep(server)))]];
  }

  /** The object held for a recorder, up to date; the given one when the recorder is new. */
  #keep(listed: Server): Server {
    const known = this.#known.get(listed.id);
    if (!known) this.#known.set(listed.id, listed);
    known?.renew(listed);
    return known ?? listed;
  }
}

function explain(failed: FailedRequest): string {
  const hasTimedOut = failed.status === 0 && failed.statusText === 'timeout';
  return hasTimedOut ? 'XSS request timeout.' : getErrorText(failed);
}

function readServer(service: Service, element: unknown): Server | undefined {
  const record = serverRecord(element);
  if (!record) return undefined;
  const { id, name, login, canAutoLogin, managedFeatures, licenseInfo } = record;
  const server = new Server(service, name, `${id}`, login);
  server.detailInfo = processServerDetails(element as Sent) ?? null;
  server.macAddress = licenseInfo?.macAddress;
  server.setPassthroughGroup(readPermissions(element as Sent));
  server.managedFeatures = managedFeatures ?? [];
  server.canAutoLogin = canAutoLogin ?? false;
  return server;
}
