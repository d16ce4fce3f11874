import type { Clock } from '@brinmoor/recordings';
import type * as KZWEB2 from '../../api-v2';

/** A recorder behind the web service, which the browser client calls a system, with all that is known of it. */
export type SystemRecord = {
  readonly server: KZWEB2.Server;
  cameras: KZWEB2.Camera[];
  devices: KZWEB2.DeviceConfig[];
  /** Its microphones and speakers. They come some time after the cameras, and only where the browser can play their sound. */
  audio: KZWEB2.AudioDevice[];
  triggers: KZWEB2.Trigger[];
  /** Whether its cameras and soft triggers are there. */
  loaded: boolean;
};

/** How the last attempt to log in to a system has ended, where it did not end well. */
export type LoginOutcome = 'loginFailed' | 'loginError' | 'loginCanceled' | 'configError';

/** A system as the shared state lists it. At most one of its four flags is set. */
export type SystemEntry = {
  readonly instance: SystemRecord;
  /** Why it has refused the last log-in, where it says more than that the username or the password is wrong. */
  refusalReason?: string;
} & Record<LoginOutcome, boolean>;

/** A log-in that needs no password. The token itself lies in the vault, and only here while the page runs. */
export type TokenEntry = { serverId: string; username: string; token: string };

export type Settings = {
  videoPanel: { useSoftwareDecoding: boolean };
  /** Where a quick replay opens: exactly one of them is set. */
  quickReplay: { newTab: boolean; newWindow: boolean };
};

/** What the user has decided about log-ins, by the ids of systems, and about the client. It outlives the page. */
export type StoredChoices = {
  /** The systems that are connected at every start. */
  enabled: string[];
  /** The systems whose password is asked for at every start. */
  prompt: string[];
  passthrough: string[];
  /** The systems that log in with what the web service keeps for them. */
  autoLogin: string[];
  token: TokenEntry[];
  settings: Settings;
};

/** By the names of administration pages. */
export type PageData = Record<string, { hiddenColumns: number[] }>;

/** A search that has been answered: what was asked for, and what was found. Another search is another record. */
export type Searched = {
  readonly server: KZWEB2.Server;
  /** The cameras themselves: digital-PTZ views of them belong to the panels. */
  readonly cameras: readonly KZWEB2.Camera[];
  readonly audioInputs: readonly KZWEB2.AudioDevice[];
  readonly start: Date;
  readonly end: Date;
  /** By which the user reads its times: that of its system, or the browser's. */
  readonly clock: Clock;
  readonly metadata: KZWEB2.Metadata;
};

/** Between which an export is to be. */
export type ExportMarks = { readonly start: Date | null; readonly end: Date | null };

/** What an export will hold. It stays the same, whatever is searched meanwhile. */
export type ExportChoice = Pick<Searched, 'server' | 'start' | 'end' | 'clock'> & {
  /** All that was searched, whether or not the user has selected it. */
  readonly inputs: readonly (KZWEB2.Camera | KZWEB2.AudioDevice)[];
  /** Those of which the search has found nothing. Of the newest minutes, there may be something by now. */
  readonly unrecorded: readonly (KZWEB2.Camera | KZWEB2.AudioDevice)[];
  readonly selectedCameras: number;
};

/** What a panel can show: a camera, which may be a digital-PTZ view of one, a map, or a frame of a thumbnail search. */
export type PanelItem = KZWEB2.Camera | KZWEB2.Map | KZWEB2.ThumbnailSearchInfo;

/** A panel that the user has chosen, and what it showed then. */
export type Chosen = { readonly panel: number; readonly item: PanelItem };

/** A place in pixels, inside of the panel area. */
export type Dimensions = { height: number; width: number; top: number; left: number };
