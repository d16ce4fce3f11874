/** How tests and demonstrations steer a demo web service. No import of Node.js here: browser tests read it too. */

import type { cameraFormats } from '../www/scripts/api-v2/head/mediaTypes';
import type { H264Trait } from './clips/h264Traits';
import type { Aim } from './pictures/Picture';
import type { Speeds } from './ptzCommands';
import type { Osd } from './site/cameraSettings';

export type DemoOptions = {
  /** What the web service calls itself. */
  name?: string;
  /** HTTPS comes with a certificate of the web service's own making, which clients must be told to accept. */
  protocol?: Protocol;
  /** 0 takes any free port. */
  port?: number;
  host?: string;
  /** Under which it answers, as behind a proxy; such as "video/". */
  directory?: string;
  /** The version that the web service reports, in four parts. */
  version?: string;
  availableVersion?: string;
  /**
   * Whom it serves; only the depot, which needs no log-in, unless told otherwise. A name that is given several times
   * stands for as many recorders, each with an id of its own.
   */
  recorders?: readonly RecorderName[];
  /** How the live H.264 of every camera in `testRoom` differs from the usual, such as `['bFrames', 'noVui']`. */
  h264?: readonly H264Trait[];
  /** `qdm` wants a log-in to the web service itself before it answers anything else. */
  serviceLogin?: 'none' | 'qdm';
  /** Tells the token of an administration log-in only there; in both places unless told otherwise. */
  administrationTokenIn?: 'header' | 'body';
  /** Names the address at which it is asked as that of its relay, which slows down the video of the depot. */
  throughRelay?: boolean;
  /** Lets pages of any origin ask, also for files and where the version wouldn't: a phone's web view knows no such limit. */
  anyOrigin?: boolean;
  /** Milliseconds without a request after which a session ends; five minutes unless told otherwise. */
  sessionIdleTime?: number;
  /** Makes the ids of all sessions long and random, as newer recorders do, so that a test can search for them. */
  longSessionIds?: boolean;
  /** Every name and description ends in `MARKUP` of `site/markup.ts`, which is to be read as text. */
  hasMarkup?: boolean;
  /** Every refusal repeats in its text the sessions that the request names. */
  repeatsSessions?: boolean;
  /** In which forms it says that it streams sound, such as `['ogg']`. As a matter of fact, it has raw, native and MP3. */
  audioFormats?: readonly string[];
  /**
   * In which forms it exports recordings, as values of `videoExportFormatTypes`. Only MP4, MOV and ZIP unless told
   * otherwise; a file in any other form is one of these under another name.
   */
  exportFormats?: readonly string[];
  /** Nobody can decode the pictures in the H.264 of the subscription channel, although it announces them as usual. */
  breaksH264?: boolean;
};

/**
 * `depot`: a whole site, open to all. `northGate`: small, wants a user name and a password. `warehouse`: like
 * `northGate`, but open. `oldMill`: the web service knows its password. `boathouse`: like `northGate`, but
 * reports no permissions. `testRoom`: open, sixteen numbered cameras.
 * `campus`: open, a hundred cameras. `factory`: open, five hundred doors, alarms and what belongs to them. `fieldStation`: like `northGate`, in a zone some hours and a half away, with copies
 * in the cloud archive.
 */
export type RecorderName =
  | 'depot'
  | 'northGate'
  | 'warehouse'
  | 'oldMill'
  | 'boathouse'
  | 'testRoom'
  | 'campus'
  | 'fieldStation'
  | 'factory';

export type Protocol = 'http' | 'https';

/** Where the web service says that it can be reached, each address as a text such as "https://10.0.0.4:8443". */
export type DemoAddresses = {
  internal?: readonly string[];
  detected?: readonly string[];
  external?: string;
  relay?: string;
  /** The hardware addresses of the recorders whose video the relay slows down. */
  throttled?: readonly string[];
};

/** Of a recorder or a camera, as clients know it. */
export type Id = string | number;

/**
 * The requests of a path, relative to the web service's address. "*" stands for all paths. With further conditions,
 * only those of one method, or those that name one recorder, by its id or a session, one camera, one security device or
 * one action. The path of timelines also gives single frames, with the action "frame"; those without an action have "".
 * Where requests of a path name no action, what they ask for counts as one, as in `{ path: urls.audio, action: 'listen' }`:
 * - `urls.audio`: "listen", "talk" or "list"
 * - `urls.map`: "picture" or "list"
 * - `urls.ptz`: "move", "stop", "preset", "speed", or "list" for the presets
 * - `urls.digitalPtz`: "make", "canMove", "show" for a rectangle that is set, "read" for one that is read, "delete"
 * - `urls.videoexport`: "start", "status", "download", "finish", or "list" for the formats
 * A path that ends in "/*" stands for all that lie right below it: `eventmonitoring.web/profiles` lists profiles, and
 * `eventmonitoring.web/profiles/*` checks one.
 * `parameter` is the name of one that must come along: "name" tells a camera's new name from its new on-screen text, which
 * has "position".
 */
export type SteeredRequests =
  | string
  | {
      path: string;
      method?: string;
      recorder?: Id;
      camera?: Id;
      device?: Id;
      action?: string;
      parameter?: string;
    };

/**
 * Something recorded, in milliseconds since 1970, and why, as the bits of `head/metadataFlags`. Replies tell whole
 * seconds only.
 */
export type Stretch = { readonly start: number; readonly end: number; readonly flags: number };

/** A clip in the cloud archive. What isn't given is as with the archive's own clips. */
export type ArchivedClip = {
  /** Milliseconds since 1970. */
  readonly start: number;
  readonly end: number;
  /** In which storage it lies: clips in 3 and 5 can't be had. */
  readonly tier?: number;
  readonly type?: 'alarm' | 'motion' | 'none';
  /** Takes the place of the JSON text that tells its times and type. */
  readonly metadata?: string;
};

/** What records, by its id on its recorder. */
export type RecordingDevice = { camera: Id } | { microphone: Id };

/** What a session is for that was opened on recordings. */
export type SearchKind = 'search' | 'metadata' | 'thumbnails';

export type LoginKind = 'recorder' | 'service' | 'archive' | 'device';

export type CameraFormat = keyof typeof cameraFormats;

/** What tests take from users; `saveImage` holds for live and for recorded pictures. */
export type SingleRight = 'eventMonitor' | 'ptz' | 'saveImage' | 'search' | 'talk' | 'videoPush';

/** What a camera reports; motion is left to its picture when it isn't given. */
export type CameraStatus = { motion?: boolean; loss?: boolean };

/** Where a mechanical camera points. Whoever has set off without a stop is moving, also where it can turn no further. */
export type PtzPosition = Aim & { isMoving: boolean };

/** What clients can set for a camera. Only a mechanical one has speeds, which apply from its next move on. */
export type CameraSettings = { name: string; osd: Osd; speeds?: Speeds };

/** A digital-PTZ view; the kinds are those of `digitalPtzTypes`. */
export type OpenView = { id: number; camera: number; kind: string; speeds: Speeds };

/** One that a client has made, and each time that somebody wanted it deleted, in milliseconds since 1970. */
export type MadeView = Omit<OpenView, 'speeds'> & { madeAt: number; deletedAt: number[] };

/**
 * What a camera or a digital-PTZ view has obeyed, and when, in milliseconds since 1970. The value is a direction, the
 * number of a preset or a speed.
 */
export type PtzCommand = {
  recorder: number;
  camera: number;
  kind: 'move' | 'stop' | 'preset' | 'speed';
  value: string;
  time: number;
};

/** What a request is answered instead of the path's own reply. */
export type Answer = {
  status?: number;
  /** A text goes out as it is, anything else as JSON. */
  body?: unknown;
  headers?: Record<string, string>;
  /**
   * `drop` closes the connection without a reply, `silence` never answers. `cut` closes it after half of the body,
   * which is the path's own unless one is given.
   */
  fault?: 'drop' | 'silence' | 'cut';
  /** The path does its work all the same, and only its reply is lost to this one. */
  isCarriedOut?: boolean;
};

/**
 * `garbage`: a few messages that are no frames. `halfFrame`: the first half of the next frame, as a whole message.
 * `cut`: the connection ends in the middle of a message.
 */
export type StreamFault = 'garbage' | 'halfFrame' | 'cut';

/** `end`: the reply ends as if there were no more to hear. `cut`: the connection breaks. */
export type SoundFault = 'end' | 'cut';

/** A piece of sound that was posted to a speaker, and when it had arrived, in milliseconds since 1970. */
export type TalkBack = { device: number; type: string; bytes: number[]; time: number };

/** What was done to a sensor of a security device, for so many seconds, and when, in milliseconds since 1970. */
export type SensorAction = {
  recorder: number;
  device: number;
  sensor: number;
  /** One of `securityIntegrationsSensorAction`. */
  action: number;
  timeout: number;
  time: number;
};

/** When a soft trigger came on, in milliseconds since 1970. One that is kept on by further requests came on once. */
export type TriggerSwitch = { recorder: number; trigger: number; time: number };

/** All states and all alarms that a sensor reports, as values of `securityIntegrationsSensorState` and `…Alarm`. */
export type SensorStates = { status: readonly number[]; alarm: readonly number[] };

/** A device that is notified, and of what. */
export type PushClient = {
  id: string;
  /** One of `PushNotificationClientType`. */
  type: number;
  token: string;
  /** The GUIDs of event-monitoring links. */
  links: string[];
  rules: { recorder: number; id: number }[];
};

/** A client that shows what others push to it. Its name and what it can show belong to each recorder, by id. */
export type Display = {
  guid: string;
  id: string;
  maxPanels: number;
  names: Record<number, string>;
  capabilities: Record<number, number[]>;
  /** When it last asked for messages, in milliseconds since 1970. */
  seenAt: number;
};

/** What a display gets. `content` is as one of `VideoPushMessageTypes` wants it, or as a test does. */
export type PushedEvent = { type: number; sender: string; content: unknown };

/** How the maintenance of a web service differs from one where all goes well. */
export type Maintenance = {
  /** Milliseconds for which a restart keeps it away; 2000 unless told otherwise. */
  restartTime?: number;
  /** It doesn't come back from a restart until this is over. */
  staysAway?: boolean;
  /** Milliseconds for which it downloads a new version of itself; 4000 unless told otherwise. */
  downloadTime?: number;
  /** Such a download breaks off in the middle. */
  failsDownloads?: boolean;
  /** It is refused every certificate that it asks for. */
  failsCertificates?: boolean;
};

/** How the broker of the subscription channel differs from one that does as it is asked. */
export type BrokerBehaviour = {
  /** Confirmations are held back until this is over. Whatever they confirm is done. */
  holdsConfirmations?: boolean;
  /** A subscription gets a new id, also where it had one before. */
  givesOtherIds?: boolean;
  /** Every socket is accepted and closed. */
  closesAtOnce?: boolean;
};

/** A client's socket of the subscription channel. Times are in milliseconds since 1970. */
export type BrokerSocket = {
  openedAt: number;
  closedAt?: number;
  /** Each topic ends in the session that it belongs to. */
  subscriptions: { id: string; topic: string }[];
};

/**
 * What a client has changed on a recorder, and when, in milliseconds since 1970. A user or group is named as it was before,
 * a new one as it is now. `fields` holds only what is different since, with passwords in the clear; a user's `group` is the
 * GUID of a custom one, which outlives its name.
 */
export type Change = {
  recorder: number;
  kind: 'system' | 'device' | 'camera' | 'user' | 'group';
  id: string;
  done: 'added' | 'changed' | 'deleted';
  fields: Readonly<Record<string, unknown>>;
  time: number;
};

/** One request as it arrived, in a form that a test can compare. */
export type LoggedRequest = {
  method: string;
  /** Relative to the web service's address, without the query. */
  path: string;
  query: [name: string, value: string][];
  form: [name: string, value: string][];
  headers: Record<string, string>;
  /** When it arrived, in milliseconds since 1970. */
  time: number;
  /** When the whole answer was sent, or the client had gone away; missing until then, and for a WebSocket. */
  endedAt?: number;
  /** The client went away before it had its answer. */
  isGivenUp: boolean;
};

/**
 * Of several orders for a request, the one with the most conditions counts; those for "*" come last. The request for a
 * WebSocket is steered like any other, and every answer refuses it.
 */
export type Steering = {
  /** Answers the next of these requests with these answers, one after the other; the last one stays. */
  answer(which: SteeredRequests, ...answers: Answer[]): void;
  /**
   * The same for the next of these requests alone, such as `{ fault: 'cut', isCarriedOut: true }` for a change whose reply is
   * lost. After a `drop` a browser may send it once more by itself.
   */
  answerOne(which: SteeredRequests, answer: Answer): void;
  /** Lets each of these requests wait this many milliseconds before it is answered. */
  delay(which: SteeredRequests, milliseconds: number): void;
  /** Keeps these requests waiting until they are released. */
  hold(which: SteeredRequests): void;
  /** Answers the held requests, and ends all orders for these requests or for some of them. */
  release(which: SteeredRequests): void;
  /** Answers the one of the held requests that has waited longest. The others, and those to come, wait on. */
  releaseOne(which: SteeredRequests): void;
  /** Answers the next of these requests as things are when it comes, but keeps the answer until it is released. */
  seizeOne(which: SteeredRequests): void;
  setVersion(version: string, availableVersion?: string): void;
  /** Reports these addresses instead of the one at which it is asked. */
  setAddresses(addresses: DemoAddresses): void;
  /**
   * Serves the pages and their files from another folder than that of the build, or from a development server's address:
   * then the modules come from there, and the pages' own markup from `www/`.
   */
  setWebRoot(place?: string): void;
  /** Sets what the browser client starts with, such as `{ 'quickReplay.newTab': '1' }`. */
  setPageDefaults(defaults: Record<string, string>): void;
  /** Answers at one more address from now on, and gives it. */
  openAddress(protocol?: Protocol): Promise<string>;
  /** Answers no longer at an address, be it the first one. */
  closeAddress(url: string): Promise<void>;
  /** Answers every log-in to the recorder of this id with an HTTP status; without one, the password counts again. */
  refuseLogins(recorder: Id, status?: number): void;
  /** Changes a user's password on a recorder. Sessions that are open stay so. */
  setPassword(recorder: Id, username: string, password: string): void;
  /** Lets nobody log in to a recorder any more with a token of an earlier log-in. Sessions that are open stay so. */
  revokeLoginTokens(recorder: Id): void;
  /**
   * Every change that clients have made to systems, devices, cameras, users and groups, oldest first. What was sent as it
   * was is no change.
   */
  changes(): Change[];
  /** Gives a recorder so many more users, "Account 1" and so on, who are all operators. */
  addAccounts(recorder: Id, count: number): void;
  /** Has a management system look after a recorder's users. Clients hear of it with the next list of recorders. */
  manageUsers(recorder: Id, isManaged: boolean): void;
  /** While a camera has lost its video, its streams stall, its frames are refused and its thumbnail stays the last one. */
  setCameraStatus(recorder: Id, camera: Id, status: CameraStatus): void;
  /** From now on, all cameras are listed with those of their formats that are named here: H.264 always wins otherwise. */
  limitFormats(...formats: CameraFormat[]): void;
  /** Lists a camera without its resolution, as some recorders do. */
  hideResolution(recorder: Id, camera: Id): void;
  /**
   * Takes rights from everyone on a recorder, also from those who come without a log-in. Clients hear of it with the next
   * list of recorders or the next log-in.
   */
  takeRights(recorder: Id, ...rights: SingleRight[]): void;
  /** Moves a recorder into another time zone. Clients hear of it with the next list of cameras. */
  setOffset(recorder: Id, minutesEastOfGreenwich: number): void;
  /**
   * From now on, a camera or microphone has recorded this and nothing else, whatever its age. `scatterStretches` makes
   * many.
   */
  setRecordings(recorder: Id, device: RecordingDevice, stretches: readonly Stretch[]): void;
  /** From now on, the archive has these clips of a camera and no others, whatever the recorder has recorded. */
  setClips(recorder: Id, camera: Id, clips: readonly ArchivedClip[]): void;
  /** The archive also lists so many cameras of other sites, and those first. */
  addCloudCameras(count: number): void;
  /** Every search, also an open one, gets no further than this part of its frames, from 0 to 1, and says why. */
  stopRetrieval(part: number, reason: 'errorSpace' | 'errorUnknown'): void;
  /** How many sessions are open on recordings. */
  openSearches(): Record<SearchKind, number>;
  /** How many exports nobody has ended, finished ones included. */
  openExports(): number;
  /** Every export, also one that is open, fails at this part, from 0 to 1; without one, they work on. */
  failExports(part?: number): void;
  /** Answers every session check with `success` false. Log-ins and keep-alives, at the same path, work on. */
  refuseSessionChecks(isRefusing: boolean): void;
  /** Ends one log-in to a recorder, as if it had been idle for too long. */
  endSession(sessionId: string): void;
  /** Ends every log-in, also those to the web service itself and to the cloud archive, as its restart does. */
  endSessions(): void;
  /** How many log-ins are open to one recorder. */
  openSessions(recorder: Id): number;
  /** How many log-ins are open to recorders, to the web service itself and to the cloud archive. */
  openLogins(): Record<LoginKind, number>;
  /**
   * What a client must tell nobody: every password that it was given or has tried, and all its tokens, sessions and keys.
   * `findSecrets` searches for them.
   */
  secrets(): string[];
  /** Closes every open connection, as a network that goes away does. */
  cutConnections(): void;
  /** Closes every open connection and each new one, until the network is back. */
  setOffline(isOffline: boolean): void;
  getPtzPosition(recorder: Id, camera: Id): PtzPosition;
  getCameraSettings(recorder: Id, camera: Id): CameraSettings;
  /** The digital-PTZ views that clients have made on a recorder and could still watch, oldest first. */
  openViews(recorder: Id): OpenView[];
  /** All of them so far, oldest first, whoever has made them and whatever has become of them. */
  madeViews(recorder: Id): MadeView[];
  /** Every PTZ command that was obeyed, oldest first. */
  ptzCommands(): PtzCommand[];
  /** How many video WebSockets are open. */
  openStreams(): number;
  /** The same for each camera and digital-PTZ view of a recorder that has any open, by its id. */
  openStreamsByCamera(recorder: Id): Record<string, number>;
  /** The cameras stop sending, also on sockets that are opened later. The sockets stay open. */
  pauseStreams(): void;
  /** JPEG goes on with the picture of now, H.264 with the frame after the last one. */
  resumeStreams(): void;
  /** Lets a fault happen once on every open video WebSocket. */
  disturbStreams(fault: StreamFault): void;
  /** Every open H.264 stream goes on with the first frame of a clip of another size, as when a camera is set up anew. */
  switchClips(): void;
  /** How many replies with sound are open, live and recorded. */
  openSounds(): number;
  /** No sound arrives any more, also where somebody begins to listen. The replies stay open. */
  pauseSound(): void;
  /** What was held back comes in one burst. */
  resumeSound(): void;
  /** Lets a fault happen once to every open reply with sound. */
  disturbSound(fault: SoundFault): void;
  /** How fast the clocks of the microphones run: 1.001 gives 1001 live samples where 1000 are due. */
  setSoundClock(rate: number): void;
  /** Sends sound in pieces of so many bytes, be it half a sample; without a number, as it comes. */
  setSoundPieces(bytes?: number): void;
  /** The newest pieces of talk-back, oldest first. */
  talkBack(): TalkBack[];
  /** Every action that a security device has carried out, oldest first. */
  sensorActions(): SensorAction[];
  getSensor(recorder: Id, device: Id, sensor: Id): SensorStates;
  /** From now on, a sensor reports these states or alarms, until something else happens to it. */
  setSensor(recorder: Id, device: Id, sensor: Id, states: Partial<SensorStates>): void;
  /** Cuts the recorder off from a device, or takes the device from its list, and undoes either. */
  setDevice(recorder: Id, device: Id, state: { isConnected?: boolean; isListed?: boolean }): void;
  /** Ends every log-in to a security device, whose tokens then are invalid. */
  endDeviceLogin(recorder: Id, device: Id): void;
  /** Lets new log-ins to security devices last so long at most; without a number, 30 days. */
  limitDeviceLogins(milliseconds?: number): void;
  /** Refuses every log-out from a security device. The log-in stays. */
  refuseDeviceLogouts(isRefusing: boolean): void;
  /** Every time that a soft trigger came on, oldest first. */
  triggerSwitches(): TriggerSwitch[];
  /** Switches a soft trigger, which then stays so until a client switches it. */
  setTrigger(recorder: Id, trigger: Id, isOn: boolean): void;
  /**
   * Triggers a link of event monitoring: by the item that its source names, unless another one is given.
   *
   * @param recorder that of the link's source
   */
  triggerLink(recorder: Id, guid: string, id?: Id, extraId?: string): void;
  /**
   * Triggers links of a profile so many times at once, each time with another extra id. The same seed gives the same
   * events.
   */
  triggerLinks(recorder: Id, profile: string, count: number, seed: string): void;
  /** Has an analytic rule find something: whoever has passed its camera last. */
  triggerRule(recorder: Id, rule: Id): Promise<void>;
  /**
   * Whether links and rules are also triggered by what moves in the pictures, and not only by what clients and tests do.
   * They are, except in browser tests, until they are told otherwise.
   */
  setNaturalEvents(isOn: boolean): void;
  pushClients(): PushClient[];
  /** Has the push network carry anything at all to the phone of a token. */
  notify(token: string, notification: unknown): void;
  /** Says that no notifications can be sent by Firebase Cloud Messaging, as older web services do. */
  refuseFcm(isRefusing: boolean): void;
  displays(): Display[];
  /** Adds a display that is always there, and fetches its messages after some milliseconds, or never. */
  addDisplay(name: string, fetchesAfter?: number): void;
  /** Puts something among the messages of a display, by its GUID. */
  pushTo(guid: string, event: PushedEvent): void;
  /** Forgets all devices that are notified and all displays, as a restart does. */
  forgetClients(): void;
  /** Changes how restarts, updates and requests for certificates go, in what is named. */
  setMaintenance(maintenance: Maintenance): void;
  /** Changes how the broker behaves, in what is named. */
  setBroker(behaviour: BrokerBehaviour): void;
  /** Closes every socket of the subscription channel, and nothing else. */
  cutBroker(): void;
  /** All sockets of the subscription channel so far, oldest first. */
  brokerSockets(): BrokerSocket[];
  /** Sends bytes or a text on every socket of the subscription channel, as they are. */
  sendFromBroker(message: readonly number[] | string): void;
  /** Publishes on a topic without its session, such as "motion" or "videoJPEG.771", to everyone who has it. */
  publish(topic: string, args: readonly unknown[], blob?: readonly number[]): void;
  /** The requests so far, oldest first; only those of one path when it is given. */
  requests(path?: string): LoggedRequest[];
  forgetRequests(): void;
};
