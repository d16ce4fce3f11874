import { ServerConfig, type SystemConfig, type User } from './admin';
import { administer, askLate } from './admin/administer';
import type {
  AnalyticRule,
  Event as RecorderEvent,
  SecurityIntegrationsDevice,
  SerialDevice,
  SerialProfile,
  ServerSerialSupport,
} from './events';
import { generateGroupPermissions, generateUserPermissions } from './permissions/converters';
import { UserGroup, UserGroupPermissions } from './permissions/UserGroup';
import { UserPermissions } from './permissions/UserPermissions';
import type { ResponseStatus } from './ResponseStatus';
import type { Callback } from './request/call';
import type { Service } from './Service';
import { getAudioDevices } from './server/audioDevices';
import { getCameras } from './server/cameras';
import type { RecordedInput } from './server/inputs';
import { login, loginStoredCredentials, loginToken } from './server/login';
import type { ServerDetailInfo } from './server/ServerDetailInfo';
import { checkSession, endSession, forgetLogin, logout, notifyUse } from './server/session';
import { getStatus } from './server/status';
import type { ServerStatus, Status } from './server/statusRecords';
import type { SystemPluginInfo, SystemUsageInfo } from './server/systemInfo';
import type { AudioDevice, Camera, VideoExport } from './video';

type Details = Omit<Server, 'service' | 'id' | 'configuration'>;
type Detail = {
  [Name in keyof Details]: Details[Name] extends (...args: never[]) => unknown ? never : Name;
}[keyof Details];

/** Who tells what may change about a recorder. */
const SOURCES: Readonly<Record<Detail, 'list' | 'list until the log-in' | 'recorder'>> = {
  name: 'recorder',
  loginRequired: 'list',
  canAutoLogin: 'list',
  managedFeatures: 'list',
  passthroughGroup: 'list',
  passthroughPermissions: 'list',
  detailInfo: 'list until the log-in',
  macAddress: 'list until the log-in',
  sessionId: 'recorder',
  userGroup: 'recorder',
  userPermissions: 'recorder',
  username: 'recorder',
  gmtOffset: 'recorder',
  gmtOffsetMinutes: 'recorder',
  osd: 'recorder',
};

/** One recorder behind a web service. There is one live object for each; a list that is fetched again updates it. */
export class Server {
  /** The session sent with every call; equal to `id` while no log-in holds. */
  sessionId: string;
  userGroup: UserGroup | undefined;
  passthroughGroup: UserGroup | undefined;
  userPermissions: UserPermissions | null = null;
  passthroughPermissions: UserPermissions | null = null;
  /** User name of the current log-in; empty after a log-in with credentials that the web service holds. */
  username = '';
  gmtOffsetMinutes: number | undefined;
  readonly configuration = new ServerConfig(this);
  /** The name in the newest list. What the recorder calls itself holds until a list has another one. */
  #listedName: string;

  /**
   * @param gmtOffset the recorder's time zone in hours east of GMT
   * @param osd whether the recorder's cameras carry on-screen text
   * @param userGroup, passthroughGroup in either form; the other one is made from it
   */
  constructor(
    readonly service: Service,
    public name = '',
    readonly id = '',
    public loginRequired = true,
    sessionId = id,
    public gmtOffset = 0,
    public osd = false,
    public detailInfo: ServerDetailInfo | null = null,
    public macAddress: string | undefined = undefined,
    userGroup?: UserGroup | UserPermissions,
    passthroughGroup?: UserGroup | UserPermissions,
    public managedFeatures: readonly number[] = [],
    public canAutoLogin = false,
  ) {
    this.sessionId = sessionId;
    this.#listedName = name;
    if (userGroup) this.setUserGroup(userGroup);
    if (passthroughGroup) this.setPassthroughGroup(passthroughGroup);
  }

  /** The recorder's time zone in hours east of GMT. Nothing until it has told one, which some never do. */
  getTimeZone(): number | undefined {
    return this.osd ? this.gmtOffset : undefined;
  }

  /** Sets what the logged-in user may do, in both forms. */
  setUserGroup(group: UserGroup | UserPermissions): void {
    [this.userGroup, this.userPermissions] = inBothForms(group);
  }

  /** Sets what may be done without a log-in, in both forms. */
  setPassthroughGroup(group: UserGroup | UserPermissions): void {
    [this.passthroughGroup, this.passthroughPermissions] = inBothForms(group);
  }

  /**
   * Takes over what a newer list says of the recorder. The log-in is none of its business, nor what it has told. A list without
   * a new name leaves the one that is known. Where another recorder has come in its place, the log-in has told of the one before.
   */
  renew(listed: Server): void {
    const serial = listed.detailInfo?.serialNo;
    const isExchanged = serial && serial !== this.detailInfo?.serialNo;
    const sources: readonly string[] =
      this.isLoggedIn() && !isExchanged ? ['list'] : ['list', 'list until the log-in'];
    const news = Object.entries(listed).filter(([name]) => sources.includes(SOURCES[name as Detail]));
    Object.assign(this, Object.fromEntries(news));
    if (!listed.#listedName || listed.#listedName === this.#listedName) return;
    this.#listedName = listed.#listedName;
    this.name = listed.#listedName;
  }

  /** A copy whose calls go out under another session, such as that of a search. It may do what whoever uses the recorder may. */
  withSession(sessionId: string): Server {
    const userGroup = this.getCurrentGroup();
    const userPermissions = this.getCurrentPermissions();
    return Object.assign(new Server(this.service), this, { sessionId, userGroup, userPermissions });
  }

  /** A copy whose calls go to this address and under these log-ins, whatever becomes of them. */
  snapshot(): Server {
    return Object.assign(new Server(this.service), this, { service: this.service.snapshot() });
  }

  /** Gives a way to reach the recorder later under the log-in of now, also when its web service is another one. */
  keepInReach(): () => Server {
    const copy = this.snapshot();
    const reach = this.service.keepInReach();
    return () => Object.assign(copy, { service: reach() });
  }

  isLoggedIn(): boolean {
    return this.sessionId !== '' && this.sessionId !== this.id;
  }

  /** Whether the recorder can be reached without a log-in of its own. */
  isPassthroughServer(): boolean {
    return !this.loginRequired;
  }

  /** Whether calls on this recorder must carry the web service's resource key. */
  requiresResourceKey(): boolean {
    return this.isPassthroughServer() && (this.service.csrf === true || this.service.isXss());
  }

  getCurrentPermissions(): UserPermissions | null {
    return this.isLoggedIn() ? this.userPermissions : this.passthroughPermissions;
  }

  getCurrentGroup(): UserGroup | undefined {
    return this.isLoggedIn() ? this.userGroup : this.passthroughGroup;
  }

  getCurrentGroupPermissions(): UserGroupPermissions {
    return this.getCurrentGroup()?.permissions ?? new UserGroupPermissions();
  }

  /** @param saveCredentials whether the web service is to keep them for `loginStoredCredentials` */
  login(callback: LoginCallback, username: string, password: string, saveCredentials = false): void {
    login(this, callback, username, password, saveCredentials);
  }

  /** Logs in with the token that an earlier log-in brought. */
  loginToken(callback: LoginCallback, username: string, token: string): void {
    loginToken(this, callback, username, token);
  }

  /** Logs in with the credentials that the web service holds. */
  loginStoredCredentials(callback: LoginCallback): void {
    loginStoredCredentials(this, callback);
  }

  /** Ends the session. The recorder counts as logged out whatever the web service answers. */
  logout(callback?: Callback): void {
    logout(this, callback);
  }

  /** Tells the web service that the session is over, and changes nothing here: a new log-in may be under way. */
  endSession(callback?: Callback): void {
    endSession(this, callback);
  }

  /** Returns to what the recorder was before its log-in. The web service is told nothing. */
  forgetLogin(): void {
    forgetLogin(this);
  }

  /** Asks the web service to keep the session open. */
  notifyUse(callback?: Callback): void {
    notifyUse(this, callback);
  }

  /** Asks whether the session still holds. */
  checkSession(callback: Callback<[isValid: boolean]>): void {
    checkSession(this, callback);
  }

  /** @param showAll whether cameras that the user's client would hide come along */
  getCameras(callback: Callback<[cameras: Camera[], server: Server]>, showAll = false): void {
    getCameras(this, callback, showAll);
  }

  getAudioDevices(callback: Callback<[devices: AudioDevice[]]>): void {
    getAudioDevices(this, callback);
  }

  /** Starts an export of recorded video and sound. */
  videoExport(
    callback: Callback<[started: VideoExport]> | undefined,
    inputs: readonly RecordedInput[],
    format: string,
    start: Date,
    end: Date,
    name = 'Export',
  ): void {
    administer(callback ?? (() => {}), (calls) =>
      calls.videoExport(this, callback, inputs, format, start, end, name),
    );
  }

  /** The users who are connected to the recorder, with their streams. */
  getSystemUsageInfo(callback: Callback<[users: SystemUsageInfo[]]>): void {
    administer(callback, (calls) => calls.getSystemUsageInfo(this, callback));
  }

  getSystemPluginInfo(callback: Callback<[plugins: SystemPluginInfo[]]>): void {
    administer(callback, (calls) => calls.getSystemPluginInfo(this, callback));
  }

  getSystemInformation(callback: Callback<[system: SystemConfig]>): void {
    administer(callback, (calls) => calls.getSystemInformation(this, callback));
  }

  getUserGroups(callback: Callback<[groups: UserGroup[], server: Server]>): void {
    administer(callback, (calls) => calls.getUserGroups(this, callback));
  }

  getUsers(callback: Callback<[users: User[], server: Server]>): void {
    administer(callback, (calls) => calls.getUsers(this, callback));
  }

  addUser(
    callback: Callback<[user: User, group: UserGroup, password: string]>,
    userGroup: UserGroup,
    user: User,
    password = '',
  ): void {
    administer(callback, (calls) => calls.addUser(this, callback, userGroup, user, password));
  }

  /** What chosen cameras, soft triggers and maps report right now. */
  getStatus(callback: Callback<[status: Status]>, items: readonly object[]): void {
    getStatus(this, callback, items);
  }

  /** What the recorder reports as a whole. */
  getServerStatus(callback: Callback<[status: ServerStatus]>): void {
    this.service.getServersStatus((status, statuses) => callback(status, statuses?.[0]), [this]);
  }

  getSecurityIntegrationsDevices(callback: Callback<[devices: SecurityIntegrationsDevice[]]>): void {
    askLate(callback, (lists) => lists.getSecurityIntegrationsDevices(this, callback));
  }

  /** What the recorder supports for serial data. */
  getSerialInfo(callback: Callback<[support: ServerSerialSupport]>): void {
    administer(callback, (calls) => calls.getSerialInfo(this, callback));
  }

  getSerialDevices(callback: Callback<[devices: SerialDevice[]]>): void {
    administer(callback, (calls) => calls.getSerialDevices(this, callback));
  }

  getSerialProfiles(callback: Callback<[profiles: SerialProfile[]]>): void {
    administer(callback, (calls) => calls.getSerialProfiles(this, callback));
  }

  /** The recorder's active events, or only those of the given types. */
  getEvents(callback: Callback<[events: RecorderEvent[]]>, filter?: number | readonly number[]): void {
    askLate(callback, (lists) => lists.getEvents(this, callback, filter));
  }

  getAnalyticRules(callback: Callback<[rules: AnalyticRule[]]>): void {
    askLate(callback, (lists) => lists.getAnalyticRules(this, callback));
  }
}

/** A log-in hands the recorder back in either case, and on success the token for a later `loginToken`. */
export type LoginCallback = (status: ResponseStatus, server: Server, token?: string) => void;

function inBothForms(given: UserGroup | UserPermissions): [UserGroup, UserPermissions] {
  if (given instanceof UserPermissions) {
    return [new UserGroup(undefined, given.accessLevel, generateGroupPermissions(given)), given];
  }
  return [given, generateUserPermissions(given.permissions ?? new UserGroupPermissions(), given.accessLevel)];
}
