import { audioInputStreamFormatTypes } from '../www/scripts/api-v2/head/mediaTypes';
import { Configuration } from './administration/Configuration';
import { Broker } from './channel/Broker';
import { forgetViews } from './digitalViews';
import { Displays } from './displays/Displays';
import type { Entrances } from './Entrances';
import { NaturalEvents } from './events/NaturalEvents';
import { Occurrences } from './events/Occurrences';
import { PushClients } from './events/PushClients';
import { Exports } from './exports/Exports';
import { PLAYABLE_FORMATS } from './exports/exportFiles';
import { Journal } from './Journal';
import { WebRoot } from './pages/WebRoot';
import type { Retrieval } from './Search';
import { Secrets } from './Secrets';
import { Sessions } from './Sessions';
import { DeviceLogins } from './securityDevices/DeviceLogins';
import { addMarkup } from './site/markup';
import { Numbering } from './site/Numbering';
import { createRecorder } from './site/recorders';
import type { Recorder, User } from './site/records';
import { Listeners } from './sound/Listeners';
import { Speakers } from './sound/Speakers';
import type {
  CameraFormat,
  DemoAddresses,
  DemoOptions,
  Id,
  NoFrame,
  PtzCommand,
  SensorAction,
  TriggerSwitch,
} from './steering';
import { Streams } from './streams/Streams';
import { Tokens } from './Tokens';

const { raw, native, mp3 } = audioInputStreamFormatTypes;

/** What one demo web service knows: its recorders, and who is logged in to them or to the service itself. */
export class Site {
  startedAt = new Date();
  readonly secrets = new Secrets();
  /** Proves that a request comes from a page which could ask for it, and not from a foreign one. */
  resourceKey = this.secrets.create(8);
  /** Where all cameras are numbered. */
  readonly numbering: Numbering | undefined;
  readonly configuration: Configuration;
  readonly naturalEvents: NaturalEvents;
  readonly sessions: Sessions;
  readonly streams = new Streams();
  readonly listeners = new Listeners();
  readonly speakers = new Speakers();
  readonly broker = new Broker(this);
  serviceLogin: 'none' | 'qdm';
  readonly administrationTokenIn: DemoOptions['administrationTokenIn'];
  readonly serviceTokens = new Tokens(this.secrets);
  readonly administrationTokens = new Tokens(this.secrets);
  readonly archiveTokens = new Tokens(this.secrets);
  readonly deviceLogins = new DeviceLogins(this.secrets);
  /** All that was done to the sensors of security devices, oldest first. */
  readonly sensorActions: SensorAction[] = [];
  readonly triggerSwitches: TriggerSwitch[] = [];
  readonly ptzCommands: PtzCommand[] = [];
  /** What clients have changed on the recorders. */
  readonly journal = new Journal(() => this.recorders);
  readonly exports: Exports;
  readonly occurrences = new Occurrences();
  readonly pushClients = new PushClients(this.secrets);
  readonly displays = new Displays();
  /** The users who may log in again with a token in place of their password. */
  readonly loginTokens = new Map<string, User>();
  refusesSessionChecks = false;
  /** Whether it can notify by Firebase Cloud Messaging. */
  hasFcm = true;
  readonly repeatsSessions: boolean;
  /** How many cameras the cloud archive keeps for others. */
  foreignCloudCameras = 0;
  readonly retrieval: Retrieval;
  noFrame: NoFrame;
  /** The formats that cameras offer, where they have them; all of them unless told otherwise. */
  formats: readonly CameraFormat[] | undefined;
  /** The forms in which it says that it streams sound. */
  readonly audioFormats: readonly string[];
  readonly hasSlowMp3: boolean;
  readonly exportFormats: readonly string[];
  /** Whether nobody can decode the pictures in the H.264 of its broker. */
  readonly breaksH264: boolean;
  version: string;
  availableVersion: string;
  /** Where it says that it can be reached; as it was asked, unless told otherwise. */
  addresses: DemoAddresses | undefined;
  /** Where the files of its pages lie. */
  webRoot = new WebRoot();
  /** What the browser client starts with where its user has chosen nothing, by the names of its settings. */
  pageDefaults: readonly [name: string, value: string][] = [];
  /** Where it is asked, its relay answers. */
  readonly throughRelay: boolean;

  /** @param entrances where it is asked */
  constructor(
    readonly entrances: Entrances,
    options: DemoOptions,
  ) {
    const {
      recorders: names = ['depot'],
      isStranger,
      h264 = [],
      hasFurtherStreams,
      serviceLogin = 'none',
      administrationTokenIn,
      throughRelay = false,
      version = '24.09.1.0',
      availableVersion = '24.09.2.0',
      sessionIdleTime = 5 * 60_000,
      writingTime,
      storingTime,
      retrievalTime = 3000,
      noFrame = 'mixed',
      longSessionIds = false,
      repeatsSessions = false,
      hasMarkup = false,
      isNumbered = false,
      audioFormats = [raw, native, mp3],
      hasSlowMp3 = false,
      exportFormats = PLAYABLE_FORMATS,
      hasSlowExports = false,
      breaksH264 = false,
    } = options;
    const recorders = names.map((name, index) => {
      const earlier = names.slice(0, index).filter((other) => other === name).length;
      const recorder = createRecorder(name, { earlier, isStranger, h264, hasFurtherStreams });
      if (hasMarkup) addMarkup(recorder);
      return { ...recorder, writingTime, storingTime };
    });
    this.numbering = isNumbered ? new Numbering() : undefined;
    this.configuration = new Configuration(this, recorders, options);
    this.naturalEvents = new NaturalEvents(this);
    this.sessions = new Sessions(sessionIdleTime, this.secrets, longSessionIds);
    this.repeatsSessions = repeatsSessions;
    this.audioFormats = audioFormats;
    this.hasSlowMp3 = hasSlowMp3;
    this.retrieval = { duration: retrievalTime };
    this.noFrame = noFrame;
    this.exports = new Exports(hasSlowExports);
    this.exportFormats = exportFormats;
    this.breaksH264 = breaksH264;
    this.serviceLogin = serviceLogin;
    this.administrationTokenIn = administrationTokenIn;
    this.throughRelay = throughRelay;
    this.version = version;
    this.availableVersion = availableVersion;
  }

  /** Those that it is connected to. */
  get recorders(): readonly Recorder[] {
    return this.configuration.connections.recorders;
  }

  findRecorder(id: Id): Recorder {
    const recorder = this.recorders.find((listed) => `${listed.id}` === `${id}`);
    if (!recorder) throw new Error(`There is no recorder ${id}.`);
    return recorder;
  }

  /** Closes every connection and each new one, until it is over. */
  setOffline(isOffline: boolean): void {
    this.entrances.setOffline(isOffline);
    this.broker.setOffline(isOffline);
  }

  /** Logs everyone out, of the recorders, of the web service itself and of the cloud archive, needs a new key, and forgets all views. */
  endSessions(): void {
    this.resourceKey = this.secrets.create(8);
    this.sessions.endAll();
    this.serviceTokens.revokeAll();
    this.administrationTokens.revokeAll();
    this.archiveTokens.revokeAll();
    this.recorders.forEach(forgetViews);
  }

  /** Whether the web service is older than a version such as "7.6". */
  isBefore(version: string): boolean {
    const own = this.version.split('.').map(Number);
    const other = version.split('.').map(Number);
    const differing = other.findIndex((part, index) => part !== (own[index] ?? 0));
    return differing !== -1 && (own[differing] ?? 0) < (other[differing] ?? 0);
  }
}
