import type { CredentialStorage } from '@brinmoor/credentials';

/**
 * The phone around the web view. The shell application puts one record of bridges on the page before it loads
 * the client; a browser has none. Every other module reaches the phone through this folder, so that a test can
 * put a fake phone in place.
 */
export type PhoneShell = {
  /** What the device says about itself; may come some time after the start. */
  device?: { platform: 'iOS' | 'Android'; model?: string; version?: string };
  /** The network that the device is on: "ethernet", "wifi", "cellular", "2g" and so on, "none" or "unknown". */
  connection?: { type: string };
  files?: FileBridge;
  share?: (content: ShareContent) => Promise<void>;
  /** Opens an address outside the application. */
  openInSystemBrowser?: (address: string) => void;
  /** Opens a new message, which the user sends. */
  composeEmail?: (email: Email) => Promise<void>;
  vibrate?: (milliseconds: number) => void;
  exit?: () => void;
  credentials?: CredentialBridge;
  audioInput?: AudioInputBridge;
  /** Makes a player for a file of the application's web content. */
  createFilePlayer?: (path: string, onEnd: (outcome: PlayerOutcome) => void) => FilePlayer;
  /** Keeps the screen awake. The phone may refuse. */
  wakeLock?: { acquire(): Promise<void>; release(): Promise<void> };
  /** Set where the shell announces that it reloads the web view: the numbers of the causes. */
  reloadCauses?: { memoryPressure: number };
  push?: PushBridge;
};

export type FileBridge = {
  /** Addresses of the two directories; both end in "/". */
  cacheDirectory: string;
  applicationDirectory: string;
  /** Writes a file, replacing what was there, and gives its address. */
  write(directory: string, name: string, content: Blob): Promise<string>;
  /** Gives nothing when there is no such file, and fails when there is one that cannot be read. */
  readText(address: string): Promise<string | undefined>;
  /** Gives false when there was no such file. */
  remove(address: string): Promise<boolean>;
};

export type Email = { recipient: string; subject: string; body: string };

export type ShareContent = { subject: string; files: readonly string[]; message?: string };

/** The platform's protected storage for passwords and tokens. */
export type CredentialBridge = CredentialStorage;

/** The microphone, for web views that can't open it themselves. */
export type AudioInputBridge = {
  /** Opens nothing, and asks the user nothing. */
  isSupported(): Promise<boolean>;
  /**
   * Records one channel until the function that it gives is called. Fails when the user doesn't allow it, who may be asked
   * first.
   */
  open(input: AudioInput): Promise<() => void>;
};

export type AudioInput = {
  /** Samples a second. */
  sampleRate: number;
  /** How many samples come at a time. */
  bufferSize: number;
  onSamples: (samples: Int16Array) => void;
  onError: () => void;
};

/** Its `onEnd` may be called more than once, and then the first call counts. */
export type FilePlayer = { play(): void; release(): void };

/** `failed`: the phone has refused to play the file, as during a call, or has stopped before its end. */
export type PlayerOutcome = 'played' | 'failed';

/**
 * The platform's push network. Whoever opens one notification wants to read the others as well: none leaves the phone by a start, a
 * pause or another one that is opened.
 */
export type PushBridge = {
  /** Registers the device. On iOS the user is asked for what the options name. */
  init(options: PushOptions): PushPlugin;
};

/** For the platform of the phone. Unless told otherwise, Android may remove all notifications that nobody has opened yet. */
export type PushOptions =
  { ios: { badge: 'true'; sound: 'true'; alert: 'true' } } | { android: { clearNotifications?: boolean } };

export type PushPlugin = {
  /**
   * Calls back until the returned function is called. What has happened before anyone listened is told then, above all the
   * notification that has opened the application.
   */
  on<Type extends keyof PushEvents>(type: Type, onEvent: (event: PushEvents[Type]) => void): () => void;
  /**
   * Sets the number beside the application's icon. With 0, an iPhone also removes all notifications that nobody has opened yet; -1
   * takes the number alone away.
   */
  setApplicationIconBadgeNumber(onSuccess: () => void, onFailure: () => void, count: number): void;
};

export type PushEvents = {
  /** The network knows the device by this token from now on. */
  registration: { registrationId?: string };
  /** Told at once while the application is in front, otherwise once the user has tapped it. */
  notification: PushedNotification;
  error: { message?: string };
};

/** Whoever knows the device's token may send one, so nothing in it can be relied on. */
export type PushedNotification = { title?: unknown; message?: unknown; additionalData?: unknown };

declare global {
  interface Window {
    phoneShell?: PhoneShell;
    /** The shell calls these with what the user opens with the application: an address, or content as base64. */
    handleOpenURL?: (address: string) => void;
    handleOpenContent?: (base64: string) => void;
    /** What the start page has collected for the two, while the application was loading. */
    unprocessedUrls?: string[];
    unprocessedContents?: string[];
  }
}

/** The phone, or nothing in a browser. Looked up afresh, since the shell may complete it late. */
export const getPhoneShell = (): PhoneShell | undefined => window.phoneShell;
