import type {
  AudioInput,
  CredentialBridge,
  Email,
  PhoneShell,
  PlayerOutcome,
  ShareContent,
} from '../phoneShell';
import { FakePush } from './FakePush';

/** What the user has been given, with the contents of its files. */
export type SharedFiles = ShareContent & { contents: readonly Blob[] };

/** Milliseconds from the answer of the share sheet until the receiver reads what it got. */
const READING_DELAY = 500;

/** A phone that works, and keeps what the application has asked of it. */
export class FakePhone {
  /** Contents by address. */
  readonly files = new Map<string, Blob>();
  /** Secrets by id. */
  readonly credentials = new Map<string, string>();
  /** What the vault keeps them in. Another one may outlive the page. */
  vault: CredentialBridge | Promise<CredentialBridge> = {
    readAll: async () => Object.fromEntries(this.credentials),
    put: async (id, secret) => void this.credentials.set(id, secret),
    remove: async (id) => void this.credentials.delete(id),
  };
  /** What comes of asking the vault. Tests let it take its time, or fail. */
  onVault: (wish: keyof CredentialBridge) => void | Promise<void> = () => undefined;
  readonly shared: SharedFiles[] = [];
  /** What comes of the share sheet. Tests let it wait for the user, or fail. */
  onShare: () => void | Promise<void> = () => undefined;
  /** What the receiver does with the files. */
  onReceive: (files: SharedFiles) => void = () => undefined;
  readonly openedAddresses: string[] = [];
  readonly emails: Email[] = [];
  readonly vibrations: number[] = [];
  /** The microphone, once for each time that it is open. */
  readonly openInputs = new Set<AudioInput>();
  /** What comes of asking for the microphone. Tests let it wait for the user, or fail. */
  onOpenInput: () => void | Promise<void> = () => undefined;
  /** The players that the application has made, with what has become of each. */
  readonly filePlayers: {
    path: string;
    plays: number;
    releases: number;
    end: (outcome: PlayerOutcome) => void;
  }[] = [];
  exits = 0;
  isKeptAwake = false;
  readonly push = new FakePush(this);

  /** Presses the button that leads back. */
  pressBack(): void {
    document.dispatchEvent(new Event('backbutton'));
  }

  /** Puts the application aside, as for a call. */
  pause(): void {
    document.dispatchEvent(new Event('pause'));
  }

  resume(): void {
    document.dispatchEvent(new Event('resume'));
  }

  /** Says that the web view is about to be reloaded. It isn't. */
  announceReload(cause: number): void {
    document.dispatchEvent(new CustomEvent('reload', { detail: { cause } }));
  }

  /** The bridges that the application sees. A test may change them while it runs. */
  readonly shell: PhoneShell = {
    device: { platform: 'Android', model: 'Handheld 8', version: '14' },
    connection: { type: 'wifi' },
    files: {
      cacheDirectory: 'file:///cache/',
      applicationDirectory: 'file:///application/',
      write: async (directory, name, content) => {
        if (new TextEncoder().encode(name).length > 255) throw new Error('The name is too long.');
        const address = directory + encodeURIComponent(name);
        this.files.set(address, content);
        return address;
      },
      readText: async (address) => this.files.get(address)?.text(),
      remove: async (address) => this.files.delete(address),
    },
    share: async (content) => {
      await this.onShare();
      setTimeout(() => {
        const files = { ...content, contents: content.files.map((address) => this.#readShared(address)) };
        this.shared.push(files);
        this.onReceive(files);
      }, READING_DELAY);
    },
    openInSystemBrowser: (address) => void this.openedAddresses.push(address),
    composeEmail: async (email) => void this.emails.push(email),
    vibrate: (milliseconds) => void this.vibrations.push(milliseconds),
    exit: () => {
      this.exits += 1;
    },
    audioInput: {
      isSupported: async () => true,
      open: async (input) => {
        await this.onOpenInput();
        this.openInputs.add(input);
        return () => void this.openInputs.delete(input);
      },
    },
    createFilePlayer: (path, end) => {
      const player = { path, plays: 0, releases: 0, end };
      this.filePlayers.push(player);
      return {
        play: () => {
          player.plays += 1;
        },
        release: () => {
          player.releases += 1;
        },
      };
    },
    wakeLock: {
      acquire: async () => {
        this.isKeptAwake = true;
      },
      release: async () => {
        this.isKeptAwake = false;
      },
    },
    reloadCauses: { memoryPressure: 1 },
    push: this.push,
    credentials: {
      readAll: () => this.#askVault('readAll', (vault) => vault.readAll()),
      put: (id, secret) => this.#askVault('put', (vault) => vault.put(id, secret)),
      remove: (id) => this.#askVault('remove', (vault) => vault.remove(id)),
    },
  };

  async #askVault<Result>(
    wish: keyof CredentialBridge,
    act: (vault: CredentialBridge) => Promise<Result>,
  ): Promise<Result> {
    await this.onVault(wish);
    return act(await this.vault);
  }

  /** An iPhone hands over an empty file where the name has a blank. */
  #readShared(address: string): Blob {
    const isLost = this.shell.device?.platform === 'iOS' && /\s/.test(decodeURIComponent(address));
    return (isLost ? undefined : this.files.get(address)) ?? new Blob();
  }
}
