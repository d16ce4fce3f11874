import { ServiceConfig, type ServiceHealth } from './admin';
import { administer, askLate, provideCalls, runLate } from './admin/administer';
import type { SubscriptionHandler } from './channel/Subscription';
import { WebSocketHandler } from './channel/WebSocketHandler';
import { type EventMonitorProfile, PushNotification } from './events';
import type { Callback } from './request/call';
import type { Server } from './Server';
import type { ServerStatus } from './server/statusRecords';
import { isOwnOrigin, normaliseAddress } from './service/address';
import { type ConfigUpdateStatus, getConfigUpdateStatus } from './service/configUpdateStatus';
import { FriendlyName, getCapabilites, type ServiceCapabilites } from './service/description';
import { AudioInputFormats, getVideoExportFormats } from './service/formats';
import { getGroups } from './service/groups';
import { getResourceKey } from './service/resourceKey';
import { ServerList } from './service/ServerList';
import { getAddresses, type ServiceAddresses } from './service/ServiceAddresses';
import { ServiceAuth } from './service/ServiceAuth';
import { ServiceJpegForwardingSettings } from './service/ServiceJpegForwardingSettings';
import type { ServiceVersion } from './service/ServiceVersion';
import { getServersStatus } from './service/status';
import { VersionQuery } from './service/version';
import { getViews } from './service/views';
import {
  type Bookmark,
  type Case,
  type Group,
  type Map as RecorderMap,
  type Tour,
  type TourFolder,
  VideoPush,
  type View,
  type ViewFolder,
} from './video';

provideCalls(
  () => import('./admin/calls'),
  () => import('./admin/lists'),
);

/** The mobile client has no maps. */
const loadMapCalls = () => import('./service/maps');

/** One recorder, or several of the same web service. */
export type Servers = Server | readonly Server[];

/**
 * One connection to a web service. There is one live object for each web service: everything that is learnt
 * about it is kept here, and everything else compares keys, never objects.
 */
export class Service {
  /** The address in use once one has been set apart from `hostUrl`. */
  effectiveUrl = '';
  /** Proves that a request comes from a page of the web service; empty until fetched or set. */
  resourceKey = '';
  /** Whether the web service wants the resource key on calls without a log-in; absent until it said so. */
  csrf: boolean | undefined;
  /** Set where any origin may be requested, as in the phone's web view: nothing is cross-site then. */
  ignoreXss = false;
  jpegForwarding = new ServiceJpegForwardingSettings();
  auth: ServiceAuth;
  config = new ServiceConfig(this);
  /** The subscription channel. A host may put the polling replacement in its place. */
  websocket: SubscriptionHandler = new WebSocketHandler(this);
  /**
   * Finds out where it is by now, and gives nothing unless that is proven. For clients that come into other networks: a log-in that had
   * to wait for its turn leaves only after that.
   */
  findUrl: (() => Promise<string | undefined>) | undefined;
  readonly videoPush = new VideoPush();
  readonly pushNotification = new PushNotification(this);

  /** For the application: its key of the web service, and the name it shows. The library reads neither. */
  slug = '';
  name = '';

  #known = createKnowledge(this);

  /**
   * @param hostUrl the address the service is known by; empty for the page's own origin
   * @param path a path below it, such as "/dir/"
   * @param url the address to use at first, when it is another one
   */
  constructor(
    public hostUrl = '',
    readonly path = '',
    url = '',
  ) {
    if (url) this.setUrl(url);
    this.auth = new ServiceAuth(this); // looks at the address, which is not there before
  }

  /** The base address of every request; ends in "/". */
  url(): string {
    if (this.effectiveUrl) return this.effectiveUrl;
    const host = this.hostUrl || location.origin;
    return normaliseAddress(this.path ? host.replace(/\/$/, '') + this.path : host);
  }

  /** Moves the service to another address; `hostUrl` stays. */
  setUrl(url: string): void {
    this.effectiveUrl = normaliseAddress(url);
  }

  /** Turns to another web service. Nothing counts there that this one has told, and no log-in may reach it. */
  changeHost(url: string): void {
    this.hostUrl = url;
    this.setUrl(url);
    this.resourceKey = '';
    this.csrf = undefined;
    this.auth = new ServiceAuth(this);
    this.config = new ServiceConfig(this);
    this.#known = createKnowledge(this);
  }

  /** Gives a way to ask later whether this is still the same web service, at whatever address. */
  watchHost(): () => boolean {
    const { auth } = this;
    return () => this.auth === auth; // another one has a log-in of its own
  }

  /** Gives a way to reach this very web service later, also when another one has taken its place. */
  keepInReach(): () => Service {
    const isSameHost = this.watchHost();
    const copy = this.snapshot();
    return () => (isSameHost() ? this.snapshot() : copy);
  }

  /** A copy that keeps this address and this log-in, for what must still arrive when the service has neither. */
  snapshot(): Service {
    const { resourceKey, csrf, ignoreXss, slug, name } = this;
    const { type, info, token, expirationDate } = this.auth;
    const copy = new Service(this.hostUrl, this.path, this.url());
    copy.auth = new ServiceAuth(copy, type, info, token, expirationDate);
    copy.#known = this.#known;
    return Object.assign(copy, { resourceKey, csrf, ignoreXss, slug, name });
  }

  /** Whether the service lies on another site than the page, so that old versions need the cross-site roads. */
  isXss(): boolean {
    return !this.ignoreXss && !isOwnOrigin(this.url());
  }

  setResourceKey(key: string): void {
    this.resourceKey = key;
  }

  /** The GUID under which the next registration as a video-push display goes out. */
  setVideoPushClientGuid(guid: string): void {
    this.videoPush.guid = guid;
  }

  getResourceKey(callback: Callback<[key: string]>): void {
    getResourceKey(this, callback);
  }

  /** The name that the web service gives itself; asked once. */
  friendlyName(callback: Callback<[name: string]>): void {
    this.#known.friendlyName.ask(callback);
  }

  /** Where the web service can be reached, and which recorders its relay throttles, by hardware address. */
  getAddresses(callback: Callback<[addresses: ServiceAddresses, throttled: readonly string[]]>): void {
    getAddresses(this, callback);
  }

  getCapabilites(callback: Callback<[capabilities: ServiceCapabilites]>): void {
    getCapabilites(this, callback);
  }

  /** The web service's version and the one it could update to; asked once. */
  version(callback: Callback<[text: string, version: ServiceVersion, available: ServiceVersion]>): void {
    this.#known.version.ask(this, callback);
  }

  /** The same for a command, which never waits for a web service that didn't know the question before. */
  versionAtOnce(callback: Callback<[text: string]>): void {
    this.#known.version.askAtOnce(this, callback);
  }

  /** The same before a secret leaves for another site: what is known must not lead it into an address without need. */
  confirmVersion(callback: Callback): void {
    this.#known.version.confirm(this, callback);
  }

  /** The version as far as it is known. Nothing is sent. */
  get knownVersion(): ServiceVersion | undefined {
    return this.#known.version.known;
  }

  /** For an application that has asked for the version itself. */
  setVersion(version: ServiceVersion, available: ServiceVersion): void {
    this.#known.version.keep(version, available);
  }

  /** Whether the web service answers cross-origin requests. False while its version is not known. */
  supportsCors(): boolean {
    return this.#known.version.supportsCors(this);
  }

  /** When the configuration of each recorder was last changed. */
  getConfigUpdateStatus(
    callback: Callback<[statuses: ConfigUpdateStatus[]]>,
    servers: readonly Server[],
  ): void {
    getConfigUpdateStatus(this, callback, servers);
  }

  getHealth(callback: Callback<[health: ServiceHealth]>): void {
    administer(callback, (calls) => calls.getHealth(this, callback));
  }

  /** The forms in which the web service streams the sound of an audio device; asked until it named some. */
  audioInputFormatTypes(callback: Callback<[formats: readonly string[]]>): void {
    this.#known.audioInputFormats.ask(callback);
  }

  /** The kinds of file that recordings can be exported to, values of `KZWEB2.videoExportFormatTypes`. */
  videoExportFormatTypes(callback: Callback<[formats: readonly string[]]>): void {
    getVideoExportFormats(this, callback);
  }

  /** The recorders behind the web service. Those already known keep their session. */
  getServers(callback: Callback<[servers: Server[]]>): void {
    this.#known.servers.ask(callback);
  }

  /** What several recorders report as a whole, in one request. */
  getServersStatus(callback: Callback<[statuses: ServerStatus[]]>, servers: readonly Server[]): void {
    getServersStatus(this, callback, servers);
  }

  getViews(callback: Callback<[views: View[], folders: ViewFolder[]]>, servers: Servers): void {
    getViews(this, callback, servers);
  }

  /** @param legacy whether a map names one root recorder instead of all it shows */
  getMaps(callback: Callback<[maps: RecorderMap[]]>, servers: Servers, legacy = true): void {
    // Scripts of host pages pass all sorts of things.
    runLate(callback, loadMapCalls, (calls) => calls.getMaps(this, callback, servers, legacy !== false));
  }

  getGroups(callback: Callback<[groups: Group[]]>, servers: Servers): void {
    getGroups(this, callback, servers);
  }

  getTours(callback: Callback<[tours: Tour[], folders: TourFolder[]]>, servers: Servers): void {
    askLate(callback, (lists) => lists.getTours(this, callback, servers));
  }

  getEventMonitorProfiles(callback: Callback<[profiles: EventMonitorProfile[]]>, servers: Servers): void {
    askLate(callback, (lists) => lists.getEventMonitorProfiles(this, callback, servers));
  }

  /** Creates a profile with its first link, and updates the given one from the reply. */
  createEventMonitorProfile(
    callback: Callback<[profile: EventMonitorProfile]>,
    profile: EventMonitorProfile,
  ): void {
    administer(callback, (calls) => calls.createEventMonitorProfile(this, callback, profile));
  }

  getCases(callback: Callback<[cases: Case[]]>, servers: readonly Server[]): void {
    askLate(callback, (lists) => lists.getCases(this, callback, servers));
  }

  createCase(callback: Callback<[newCase: Case]>, newCase: Case): void {
    administer(callback, (calls) => calls.createCase(this, callback, newCase));
  }

  getBookmarks(callback: Callback<[bookmarks: Bookmark[]]>, servers: readonly Server[]): void {
    administer(callback, (calls) => calls.getBookmarks(this, callback, servers));
  }

  createBookmark(callback: Callback<[bookmark: Bookmark]>, bookmark: Bookmark): void {
    administer(callback, (calls) => calls.createBookmark(this, callback, bookmark));
  }
}

/** What is asked once, and true of this one web service alone. */
const createKnowledge = (service: Service) => ({
  version: new VersionQuery(),
  friendlyName: new FriendlyName(service),
  audioInputFormats: new AudioInputFormats(service),
  servers: new ServerList(service),
});
