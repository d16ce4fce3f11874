/**
 * How tests and demonstrations steer a demo web service. Browser tests read these types too, so neither this file nor one of
 * an area imports Node.js.
 */

import type { Protocol, ServiceSteering } from './administration/ServiceSteering';
import type { ChannelSteering } from './channel/ChannelSteering';
import type { H264Trait } from './clips/h264Traits';
import type { DisplaySteering } from './displays/DisplaySteering';
import type { EventSteering } from './events/EventSteering';
import type { PageSteering } from './pages/PageSteering';
import type { NotificationSteering } from './pushNetwork/NotificationSteering';
import type { RequestSteering } from './RequestSteering';
import type { Road, RoadSteering } from './roads/RoadSteering';
import type { SessionSteering } from './SessionSteering';
import type { SecurityDeviceSteering } from './securityDevices/SecurityDeviceSteering';
import type { CameraSteering } from './site/CameraSteering';
import type { ListingSteering } from './site/ListingSteering';
import type { RecorderSteering } from './site/RecorderSteering';
import type { NoFrame, RecordingSteering } from './site/RecordingSteering';
import type { SoundSteering } from './sound/SoundSteering';
import type { StreamSteering } from './streams/StreamSteering';

export type * from './administration/ServiceSteering';
export type * from './channel/ChannelSteering';
export type * from './displays/DisplaySteering';
export type * from './events/EventSteering';
export type * from './Id';
export type * from './pages/PageSteering';
export type * from './pushNetwork/NotificationSteering';
export type * from './RequestSteering';
export type * from './roads/RoadSteering';
export type * from './SessionSteering';
export type * from './securityDevices/SecurityDeviceSteering';
export type * from './site/CameraSteering';
export type * from './site/ListingSteering';
export type * from './site/RecorderSteering';
export type * from './site/RecordingSteering';
export type * from './sound/SoundSteering';
export type * from './streams/StreamSteering';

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
  /** Its recorders stand at another site: their serial numbers and hardware addresses are others, and all else is the same. */
  isStranger?: boolean;
  /** So many further recorders accept every request and answer none. They want a log-in where all others do. */
  hangingRecorders?: number;
  /** How the live H.264 of every camera in `testRoom` differs from the usual, such as `['bFrames', 'noVui']`. */
  h264?: readonly H264Trait[];
  /**
   * Every camera in `testRoom` sends 1080p, and smaller streams beside it. Those of camera 1 are 101 with 720p, 201 with 360p and
   * 301 with 180p; each takes about half of the data of the next larger one, or less.
   */
  hasFurtherStreams?: boolean;
  /**
   * Every picture of every camera carries its number (`frameNumbers.ts`), each JPEG also whose it is (`frameOwners.ts`,
   * `thumbnailOwners.ts`). H.264 tells it by the number: see `numberedCameras()`.
   */
  isNumbered?: boolean;
  /** `qdm` wants a log-in to the web service itself before it answers anything else. */
  serviceLogin?: 'none' | 'qdm';
  /** Tells the token of an administration log-in only there; in both places unless told otherwise. */
  administrationTokenIn?: 'header' | 'body';
  /** Names the address at which it is asked as that of its relay, which slows down the video of the depot. */
  throughRelay?: boolean;
  /** Lets pages of any origin ask, also for files and where the version wouldn't: a phone's web view knows no such limit. */
  anyOrigin?: boolean;
  /** What stands between clients and its first address. */
  road?: Road;
  /** Milliseconds without a request after which a session ends; five minutes unless told otherwise. */
  sessionIdleTime?: number;
  /**
   * Milliseconds until recorders have written what they see and hear. It is ten seconds unless told otherwise; clients reckon
   * with up to two minutes.
   */
  writingTime?: number;
  /**
   * Milliseconds until recorders have stored what a client changes on them. Until then, all lists show what was before. It is
   * a second unless told otherwise.
   */
  storingTime?: number;
  /** Milliseconds in which all frames of a search come from its recorder. None is shown before; three seconds unless told otherwise. */
  retrievalTime?: number;
  noFrame?: NoFrame;
  /** Makes the ids of all sessions long and random, as newer recorders do, so that a test can search for them. */
  longSessionIds?: boolean;
  /** Every name and description ends in `MARKUP` of `site/markup.ts`, which is to be read as text. */
  hasMarkup?: boolean;
  /** Every refusal repeats in its text the sessions that the request names. */
  repeatsSessions?: boolean;
  /** In which forms it says that it streams sound, such as `['ogg']`. As a matter of fact, it has raw, native and MP3. */
  audioFormats?: readonly string[];
  /** Live MP3 comes at 64 kbit/s, and none of it ahead, so that browsers take some eight seconds to begin. */
  hasSlowMp3?: boolean;
  /**
   * In which forms it exports recordings, as values of `videoExportFormatTypes`. Only MP4, MOV and ZIP unless told
   * otherwise; a file in any other form is one of these under another name.
   */
  exportFormats?: readonly string[];
  /** An export takes as long as a real one: six minutes for each recorded hour of a camera. It is dropped after fifteen. */
  hasSlowExports?: boolean;
  /** Nobody can decode the pictures in the H.264 of the subscription channel, although it announces them as usual. */
  breaksH264?: boolean;
};

/**
 * `depot`: a whole site, open to all. `northGate`: small, wants a user name and a password. `warehouse`: like
 * `northGate`, but open. `oldMill`: the web service knows its password. `boathouse`: like `northGate`, but
 * reports no permissions. `testRoom`: open, sixteen numbered cameras.
 * `campus`: open, a hundred cameras; the first one reports no permissions, and sixty of them make the largest site.
 * `factory`: open, five hundred doors, alarms and what belongs to them.
 * `fieldStation`: like `northGate`, in a zone some hours and a half away, with copies in the cloud archive.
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

/** Each area lies beside what it steers, and so does the function that does it. */
export type Steering = RequestSteering &
  ServiceSteering &
  RoadSteering &
  SessionSteering &
  RecorderSteering &
  ListingSteering &
  CameraSteering &
  RecordingSteering &
  StreamSteering &
  SoundSteering &
  SecurityDeviceSteering &
  EventSteering &
  NotificationSteering &
  DisplaySteering &
  ChannelSteering &
  PageSteering;
