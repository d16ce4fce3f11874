import { urls } from '../head/urls';
import { groupRecord, readPermissions } from '../permissions/readPermissions';
import { type Callback, call } from '../request/call';
import { getErrorText } from '../request/errorText';
import type { FailedRequest } from '../request/Request';
import {
  flagOf,
  idOf,
  knownOf,
  listOf,
  needed,
  numberOf,
  type Read,
  type Reader,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import { Server } from '../Server';
import type { Service } from '../Service';
import { processServerDetails } from '../server/ServerDetailInfo';

const anyRecord: Reader<Sent> = (sent) => recordOf({})(sent) && (sent as Sent);

/** All that a list tells of a recorder. */
const serverRecord = recordOf({
  id: needed(idOf),
  name: textOf,
  login: flagOf,
  canAutoLogin: flagOf,
  managedFeatures: listOf(numberOf),
  address: textOf,
  port: numberOf,
  model: textOf,
  serial: textOf,
  version: textOf,
  daysRecordedVideo: numberOf,
  licenseInfo: recordOf({ macAddress: textOf }),
  group: groupRecord,
  user_permissions: anyRecord,
  admin_access_permissions: anyRecord,
});

type Told = Read<typeof serverRecord>;

/**
 * What stands for odd details while nothing better is known. Without permissions a recorder would count as one that can't limit
 * them, and without an address as one that tells nothing else.
 */
const NOTHING_KNOWN: Sent = { group: {}, user_permissions: {}, address: '' };

/** The recorders behind a web service, each of them one object for good. */
export class ServerList {
  /** By id. One that drops out of the list stays, since it may come back while its session lives on. */
  readonly #known = new Map<string, { server: Server; told: Told }>();

  constructor(readonly service: Service) {}

  ask(callback: Callback<[servers: Server[]]>): void {
    const request = { path: urls.getServerList, data: { output: 'json' } };
    const read = (reply: Sent): [servers: Server[]] => {
      // An unreadable list throws before anything has changed.
      const servers = readList(reply, 'list', (element) => this.#read(element));
      this.service.csrf = flagOf(reply.CSRF) ?? this.service.csrf;
      return [[...new Set(servers)]];
    };
    call(this.service, request, callback, read, { content: 'list', list: 'list', explain });
  }

  /** The object held for a recorder, up to date; another one when the recorder is new. */
  #read(element: unknown): Server | undefined {
    const read = serverRecord(element);
    if (!read) return undefined; // no request could name it
    const id = `${read.id}`;
    const known = this.#known.get(id);
    const told = withKnown({ ...NOTHING_KNOWN, ...knownOf(known?.told) }, element as Sent, read);
    const listed = readServer(this.service, told);
    const server = known?.server ?? listed;
    this.#known.set(id, { server, told });
    if (known) server.renew(listed);
    return server;
  }
}

function explain(failed: FailedRequest): string {
  const hasTimedOut = failed.status === 0 && failed.statusText === 'timeout';
  return hasTimedOut ? 'XSS request timeout.' : getErrorText(failed);
}

/** What was read, and for each odd detail what has been known of it: unlike a missing one, it doesn't say that there is none. */
function withKnown<Details extends Sent>(known: Sent, sent: Sent, read: Details): Details {
  const details = Object.entries(read).map(([name, detail]) => {
    const isOdd = detail === undefined && (sent[name] ?? null) !== null;
    const inner = anyRecord(detail);
    if (!inner) return [name, isOdd ? known[name] : detail];
    return [name, withKnown(anyRecord(known[name]) ?? {}, sent[name] as Sent, inner)];
  });
  return Object.fromEntries(details) as Details;
}

function readServer(service: Service, told: Told): Server {
  const server = new Server(service, told.name, `${told.id}`, told.login);
  server.detailInfo = processServerDetails(told) ?? null;
  server.macAddress = told.licenseInfo?.macAddress;
  server.setPassthroughGroup(readPermissions(told));
  server.managedFeatures = told.managedFeatures ?? [];
  server.canAutoLogin = told.canAutoLogin ?? false;
  return server;
}
