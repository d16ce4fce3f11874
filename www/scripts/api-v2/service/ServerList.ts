import { urls } from '../head/urls';
import { type PermissionsReply, readPermissions } from '../permissions/readPermissions';
import { type Callback, call, listOf, textOf } from '../request/call';
import { getErrorText } from '../request/errorText';
import type { FailedRequest } from '../request/Request';
import { Server } from '../Server';
import type { Service } from '../Service';
import { type DetailReply, processServerDetails } from '../server/ServerDetailInfo';

export type ServerElement = PermissionsReply &
  DetailReply & {
    id?: string | number;
    name?: string;
    login?: boolean;
    managedFeatures?: number[];
    canAutoLogin?: boolean;
  };

type ServerListReply = { list?: ServerElement[]; CSRF?: boolean };

/** The recorders behind a web service, each of them one object for good. */
export class ServerList {
  /** By id. One that drops out of the list stays, since it may come back while its session lives on. */
  readonly #known = new Map<string, Server>();

  constructor(readonly service: Service) {}

  ask(callback: Callback<[servers: Server[]]>): void {
    const request = { path: urls.getServerList, data: { output: 'json' } };
    const read = (reply: ServerListReply) => this.#take(reply);
    call(this.service, request, callback, read, { content: 'list', list: 'list', explain });
  }

  /** Reads the whole list before it changes anything, so that an unreadable one changes nothing. */
  #take({ list, CSRF }: ServerListReply): [servers: Server[]] {
    const read = listOf(list).map((element) => readServer(this.service, element));
    const listed = read.filter(({ id }) => id !== ''); // no request could name the others
    if (CSRF !== undefined) this.service.csrf = CSRF;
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

function readServer(service: Service, element: ServerElement): Server {
  const server = new Server(service, textOf(element.name), String(element.id ?? ''), element.login !== false);
  server.detailInfo = processServerDetails(element) ?? null;
  server.macAddress = element.licenseInfo?.macAddress;
  server.setPassthroughGroup(readPermissions(element));
  server.managedFeatures = listOf(element.managedFeatures);
  server.canAutoLogin = element.canAutoLogin === true;
  return server;
}
