import type { digitalPtzTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import type { ClipName } from '../clips/clips';
import type { H264Trait } from '../clips/h264Traits';
import type { Sight } from '../pictures/Picture';
import type { SceneName } from '../pictures/scenes';
import type { Preset } from '../ptzCommands';
import type { ArchivedClip, Stretch } from '../steering';
import type { FloorPlan, Group, Tour, View } from './arrangements';
import type { Association } from './associations';
import type { Osd, Protection } from './cameraSettings';
import type { Serial } from './connectedDevices';
import type { AnalyticRule, Bookmark, Case, Profile, RecorderEvent } from './incidents';
import type { SecurityDevice } from './securityDevices';

/**
 * What a recorder of the demo site holds. Ids are unique among the things of one kind on one recorder. Numbers
 * whose meaning isn't obvious are those of the web service; the tables of the client library name them.
 */

/** What one recorder of a site may differ in from another of the same name. */
export type RecorderOptions = {
  /** How many of its name there are already. */
  earlier: number;
  /** Whether it stands at another site. */
  isStranger?: boolean;
  h264: readonly H264Trait[];
  hasFurtherStreams?: boolean;
};

export type Recorder = {
  id: number;
  name: string;
  /** Without it, anyone who reaches the web service may do what `passthrough` allows. */
  needsLogin: boolean;
  /** Whose credentials the web service keeps, so that clients can log in without knowing them. */
  storedUser?: string;
  /** The HTTP status that answers every log-in, instead of a look at the password. */
  refusesWith?: number;
  /** How it tells permissions, unless by a user group: as one flag each, as older recorders do, or not at all. */
  reports?: 'flags' | 'nothing';
  /** The number of the first session after a start; each further one is 256 higher. */
  firstSession: number;
  address: string;
  port: number;
  /** The hardware address, such as 00-16-3E-20-00-11. */
  macAddress: string;
  /** A relay slows down its video. */
  isThrottled?: boolean;
  daysRecorded: number;
  /** Milliseconds until it has written what it sees and hears; ten seconds unless told otherwise. */
  writingTime?: number;
  /** Milliseconds until it has stored a change, and lists it; a second unless told otherwise. */
  storingTime?: number;
  gaps?: readonly Gap[];
  minutesEastOfGreenwich: number;
  system: System;
  /** When its configuration last changed. */
  lastChange: Date;
  passthrough: UserGroup;
  userGroups: UserGroup[];
  users: User[];
  /** A management system looks after its users, and nobody changes them here. */
  hasManagedUsers?: boolean;
  cameras: Camera[];
  /** What isn't as usual about the device of a camera, by the camera's id. */
  ipDevices?: Readonly<Record<number, Partial<IpDevice>>>;
  /** Where else its video is kept: in the cloud archive, or on a network share. */
  copiesTo?: readonly ('cloud' | 'share')[];
  audioDevices: AudioDevice[];
  triggers: Trigger[];
  views: View[];
  tours: Tour[];
  maps: FloorPlan[];
  groups: Group[];
  cases: Case[];
  bookmarks: Bookmark[];
  profiles: Profile[];
  securityDevices: SecurityDevice[];
  serial: Serial;
  analyticRules: AnalyticRule[];
  events: RecorderEvent[];
};

/** Nothing is recorded in the `last` milliseconds of `every` so many, counted from 1970. */
export type Gap = { every: number; last: number };

export type System = {
  version: string;
  model: string;
  serial: string;
  motherboard: string;
  bios: string;
  processor: string;
  /** In bytes. */
  totalMemory: number;
  os: string;
  runningSince: Date;
  /** Whether it keeps its texts as UTF-8. */
  isUtf8: boolean;
  plugins: { name: string; filename: string; version: string; isOpen: boolean; openCode: number }[];
};

/** What its users may do, in the form in which clients get it. `userGroups.ts` writes the masks. */
export type UserGroup = {
  name: string;
  role: number;
  permissions: { user: number; admin: number; group: number };
  priorities: { priority: number; value: number }[];
  /** Null for the groups that every recorder has. */
  guid: string | null;
  /** It is looked after elsewhere, and can't be changed on the recorder. */
  managed?: boolean;
  /** These items and no others; without any, the permissions tell whether it has all of them or none. */
  cameras: number[];
  audios: number[];
  serials: number[];
  softTriggers: number[];
};

export type User = {
  name: string;
  password: string;
  groupName: string;
  accountType: number;
  /** It is gone from its directory. */
  isOrphaned?: boolean;
  /** It is looked after elsewhere, and can't be changed on the recorder. */
  isManaged?: boolean;
};

/** What a recorder has its cameras from. One that has never been connected has none yet. */
export type IpDevice = {
  /** Its camera gets the same one. */
  readonly id: number;
  readonly type: string;
  host: string;
  port: number;
  user: string;
  connectionProtocol: number;
  enabled: boolean;
  /** With which the recorder logs in to it. */
  password: string;
  /** That of the device itself: with any other, the recorder tries for ever. */
  readonly ownPassword: string;
  readonly videoStandard: number;
};

export type Camera = {
  id: number;
  /** Lists the camera by these numbers, of which clients make the id, in place of the id. */
  idParts?: { p: number; i: number; d: number };
  name: string;
  /** What its picture shows. */
  scene: SceneName;
  width: number;
  height: number;
  frameRate: number;
  /** 1 to 10. */
  quality?: number;
  /** Moves mechanically. It offers no H.264, since a clip doesn't follow it. */
  ptz?: boolean;
  /** Of a mechanical camera, or of the views that straighten a fisheye picture. */
  presets?: Preset[];
  digitalPtz?: (keyof typeof digitalPtzTypes)[];
  /** Makes it a digital-PTZ view, which shows this of the scene at a time. */
  sightAt?: (time: number) => Sight;
  osd?: Osd;
  protection?: Protection;
  associated?: Association;
  disabled?: boolean;
  /** It has never sent any, and is listed without. */
  hasNoVideo?: boolean;
  /** Every camera of a running web service has one. Its further streams and views share it, so it is changed in place. */
  signal?: Signal;
  /** Analogue: only every second line is sent, and whoever shows its pictures draws them twice as high. */
  hasHalfLines?: boolean;
  /** The list doesn't tell its width and height. */
  hidesResolution?: boolean;
  /** The list doesn't tell how many frames a second it sends. */
  hidesFrameRate?: boolean;
  /** Whether it reports motion, whatever its picture shows. */
  hasMotion?: boolean;
  /** The camera whose further stream this is. */
  parent?: number;
  /** The camera with which it shares a device. */
  neighbour?: number;
  rotation?: number;
  searchOnly?: boolean;
  /** Every picture carries the number of its frame. */
  isNumbered?: boolean;
  /** What it sends as H.264; without one, it offers JPEG alone. */
  clip?: ClipName;
  isH264Only?: boolean;
  /** It records only while something moves in its picture. */
  recordsOnMotion?: boolean;
  /** It has recorded nothing since. Without that, a camera that has no video has no recordings either. */
  recordedUntil?: Date;
  /** All that it has recorded, in place of what the above says. */
  stretches?: readonly Stretch[];
  /** All that the cloud archive has of it, in place of copies of what it has recorded. */
  archivedClips?: readonly ArchivedClip[];
  h264Traits?: readonly H264Trait[];
};

/** What comes from a camera that stays listed with video, whether it sends any or not. */
export type Signal = {
  /** Milliseconds since 1970; missing while it sends. */
  lostAt?: number;
};

export type AudioDevice = {
  id: number;
  name: string;
  enabled: boolean;
  /** One can listen to it. */
  input: boolean;
  /** One can talk to it. */
  output: boolean;
  format: number;
  frequency: number;
  isSearchOnly: boolean;
  /** What it hears in place of a room: a steady tone, or a sound that tells the time. */
  testSound?: 'tone' | 'time';
  /** In place of those of its recorder. */
  gaps?: readonly Gap[];
  /** All that it has recorded, unless it is what the recorder keeps of it. */
  stretches?: readonly Stretch[];
};

export type Trigger = {
  id: number;
  name: string;
  /** When it was last switched on; it goes off by itself soon after. */
  switchedOn?: Date;
  /** Until a client switches it, it stays on. */
  staysOn?: boolean;
};
