import { accessLevelType } from '../../www/scripts/api-v2/head/permissionTables';
import { watchSensors } from '../events/beginnings';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import { createRecorder, recorders as kinds } from '../site/recorders';
import type { Recorder } from '../site/records';
import { strangers } from '../site/userGroups';
import type { RecorderName } from '../steering';
import { type Dealings, passthroughGroup } from './accounts';

export type ConnectionSettings = Dealings & { address: string; port: number };

/** `recorder` is missing where nothing answers at the address. */
export type Connection = ConnectionSettings & { id: number; recorder?: Recorder };

const isAt =
  ({ address, port }: Pick<Recorder, 'address' | 'port'>) =>
  (other: Pick<Recorder, 'address' | 'port'>): boolean =>
    other.address === address && other.port === port;

/** Which recorders the web service is connected to, of all those in its network. */
export class Connections {
  /** Those that are connected and answer: all that clients get to see. */
  recorders: readonly Recorder[];
  #list: Connection[];
  /** All that were ever seen. Each keeps what has been changed there, connected or not. */
  readonly #network: Recorder[] = [];
  #hasLookedRound = false;
  readonly #start: { recorder: Recorder; state: Partial<Recorder>; connection: Connection }[];

  constructor(
    private readonly site: Site,
    recorders: readonly Recorder[],
  ) {
    this.recorders = recorders;
    for (const recorder of recorders) this.#meet(recorder);
    this.#start = recorders.map((recorder) => {
      const { id, needsLogin, passthrough, storedUser } = recorder;
      return {
        recorder,
        state: { id, needsLogin, passthrough, storedUser },
        connection: connectionTo(recorder),
      };
    });
    this.#list = this.#start.map(({ connection }) => ({ ...connection }));
  }

  list(): readonly Connection[] {
    return this.#list;
  }

  /** The recorders in the network that the web service isn't connected to. */
  discover(): Recorder[] {
    this.#lookRound();
    return this.#network.filter((recorder) => !this.recorders.includes(recorder));
  }

  add(settings: ConnectionSettings): Connection {
    this.#requireFreeAddress(settings);
    const recorder = this.#findRecorder(settings);
    const known = this.#list.map(({ id }) => id);
    // Clients know a recorder by its id, so it keeps the one that it had, and no other gets that.
    const unused = Math.max(0, ...known, ...this.#network.map(({ id }) => id)) + 1;
    const id = recorder && !known.includes(recorder.id) ? recorder.id : unused;
    const connection: Connection = { ...settings, id };
    this.#list.push(connection);
    this.#connect(connection, recorder);
    return connection;
  }

  /** Connects to a recorder as a start does. One that was at its address before comes back in its place. */
  install(installed: Recorder): void {
    const { id, needsLogin, passthrough, storedUser } = installed;
    const known = this.#network.find(isAt(installed));
    const recorder = Object.assign(known ?? installed, { id, needsLogin, passthrough, storedUser });
    if (!known) this.#meet(recorder);
    this.#list.push(connectionTo(recorder));
    this.#noteRecorders();
  }

  change(id: string | null, settings: ConnectionSettings): Connection {
    const connection = this.#find(id);
    this.#requireFreeAddress(settings, connection);
    Object.assign(connection, settings);
    this.#connect(connection, this.#findRecorder(settings));
    return connection;
  }

  delete(id: string | null): void {
    const connection = this.#find(id);
    this.#list = this.#list.filter((other) => other !== connection);
    this.#connect(connection, undefined);
  }

  /** Adds connections, or changes those to the same addresses. */
  import(all: readonly ConnectionSettings[]): void {
    for (const settings of all) {
      const known = this.#list.find(isAt(settings));
      if (known) this.change(`${known.id}`, settings);
      else this.add(settings);
    }
  }

  /** Connects to the recorders of the start, and to no others. */
  restoreDefaults(): void {
    for (const { id } of this.#list) this.delete(`${id}`);
    for (const { recorder, state } of this.#start) Object.assign(recorder, state);
    this.#list = this.#start.map(({ connection }) => ({ ...connection }));
    this.#noteRecorders();
  }

  #find(id: string | null): Connection {
    const connection = this.#list.find((listed) => `${listed.id}` === id);
    if (!connection) throw new Refusal('There is no such connection');
    return connection;
  }

  #requireFreeAddress(settings: ConnectionSettings, own?: Connection): void {
    const isTaken = this.#list.some((other) => other !== own && isAt(settings)(other));
    if (isTaken) throw new Refusal('There is a connection to this address already');
  }

  #findRecorder(settings: ConnectionSettings): Recorder | undefined {
    this.#lookRound();
    return this.#network.find(isAt(settings));
  }

  /** Turns to a recorder, or to none. Whoever was logged in to another one before isn't any more. */
  #connect(connection: Connection, recorder: Recorder | undefined): void {
    const former = connection.recorder;
    if (former && former !== recorder) {
      this.site.sessions.endOn(former);
      former.storedUser = undefined;
    }
    connection.recorder = recorder;
    if (recorder) {
      const group = passthroughGroup(recorder, connection);
      recorder.id = connection.id;
      recorder.needsLogin = group === undefined;
      recorder.passthrough = group ? { ...group, name: 'Passthrough' } : strangers();
      if (recorder.needsLogin) this.site.sessions.endWithoutLogin(recorder);
    }
    this.#noteRecorders();
  }

  #meet(recorder: Recorder): void {
    this.#network.push(recorder);
    watchSensors(this.site, recorder);
    this.site.numbering?.number(recorder);
  }

  #noteRecorders(): void {
    this.recorders = this.#list.flatMap(({ recorder }) => recorder ?? []);
  }

  /** Finds one more recorder of each kind that isn't there yet. Few ever ask, and it takes its time. */
  #lookRound(): void {
    if (this.#hasLookedRound) return;
    this.#hasLookedRound = true;
    for (const name of Object.keys(kinds) as RecorderName[]) {
      const recorder = createRecorder(name, { earlier: 0, h264: [] });
      if (!this.#network.some(isAt(recorder))) this.#meet(recorder);
    }
  }
}

/** A recorder that is open to all is so through one of its administrators. */
function connectionTo(recorder: Recorder): Connection {
  const { id, address, port, needsLogin, users, userGroups } = recorder;
  const isAdministrator = (groupName: string) =>
    userGroups.some(({ name, role }) => name === groupName && role === accessLevelType.fullAdmin);
  const administrator = needsLogin ? undefined : users.find(({ groupName }) => isAdministrator(groupName));
  const { name = '', password = '' } = administrator ?? {};
  return {
    id,
    address,
    port,
    timeout: 30,
    passthrough: !needsLogin,
    user: name,
    password,
    powerUser: administrator !== undefined,
    powerUserUsername: name,
    powerUserPassword: password,
    recorder,
  };
}
