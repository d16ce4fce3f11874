export type ServerEntry = { name?: string; id?: string | number; login?: boolean };

/** A recorder behind the web service. */
export class Server {
  name: string | undefined = 'Unset';
  /** The session of a log-in, such as "0x1f" or a GUID, or the recorder's own id where it needs none. */
  sID: string | number | undefined = -1;
  login: boolean | undefined = false;

  set(entry: ServerEntry): void;
  set(name?: string, id?: string | number, login?: boolean): void;
  set(first?: string | ServerEntry, second?: string | number, third?: boolean): void {
    const isEntry = typeof first === 'object';
    const { name = '', id = '0', login = true } = isEntry ? first : {};
    const sID = isEntry ? id : second;
    this.name = isEntry ? name : first;
    this.sID = typeof sID === 'number' ? sID.toString(16) : sID;
    this.login = isEntry ? login : third;
  }

  toString(): string {
    return String(this.sID);
  }

  isServer(): boolean {
    return true;
  }
}

/** What calls take for a recorder: its record, its id or the session of a log-in. */
export type ServerOrId = Server | string | number;

export const isServer = (value: unknown): value is Server =>
  typeof value === 'object' && value !== null && 'isServer' in value;

/** What requests call a recorder. */
export const idOf = (server: ServerOrId): string => String(isServer(server) ? server.sID : server);

/** The recorders of the sessions that this page has opened. */
const recorders = new Map<string, string>();

/** The same for all sessions of a recorder. */
export const recorderOf = (id: string | number): string => recorders.get(`${id}`) ?? `${id}`;

export const noteSession = (session: string, server: string): void =>
  void recorders.set(session, recorderOf(server));

/** A session is "0x1f", or a GUID on newer recorders. A recorder's own id has at most the hyphen of "-1". */
const SESSION = /0x|.-/;

/** Whether a recorder is asked without a log-in. Sessions can be larger than numbers hold exactly, so the text decides. */
export function isPassThroughServer(server: unknown): boolean {
  const id = typeof server === 'object' && server !== null && 'sID' in server ? server.sID : server;
  if (typeof id === 'number') return true;
  if (typeof id === 'string') return !SESSION.test(id);
  throw new Error('Server is not a valid server instance or string/integer.');
}

/** The key of the web service, where a request needs it. */
export function keyFor(...servers: readonly unknown[]): { key?: string } {
  if (!servers.some((server) => kzweb.isPassThroughServer(server))) return {};
  if (kzweb.key === -1) throw new Error('CSRF enforced, passthrough will not work.');
  return { key: kzweb.key };
}
