import type { Service } from '../../api-v2/Service';
import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { type Mode, mode } from '../core/types';
import { getLoadedSystems, getSystem } from '../state/queries';
import { state } from '../state/state';
import { ListLink } from '../systems/Link';
import { serviceLinks } from '../systems/serviceLinks';
import { listsOf } from '../systems/systemLists';
import { chooseFormat } from './sound/chooseFormat';
import { Sound } from './sound/Sound';
import { tellOfNoSound } from './sound/tellOfNoSound';

/** What the user listens to in a mode, and whether the others have been told that it is heard. */
type Listening = { readonly input: AudioDevice; isTold: boolean };

/**
 * In which format sound is to come. `unknown`: the web service hasn't answered yet, or offers nothing that the browser can play,
 * and nobody is troubled with that. `none`: the user has been told that there is no sound.
 */
type Format = { readonly is: 'unknown' | 'none' } | { readonly is: 'chosen'; readonly name: string };

/** Plays the microphone that the user listens to, and has the microphones of all systems listed. */
export class AudioController {
  #mode: Mode = state.modes.main;
  #format: Format = { is: 'unknown' };
  /** By mode. What is attached before the format is known waits here. */
  readonly #listening = new Map<Mode, Listening>();
  #sound: Sound | undefined;

  constructor() {
    subscribe('setStateControllerService', learnFormats);
    subscribe('supportedAudioFormatsRetrieved', (formats) => this.#onFormats(formats));
    subscribe('serverLoaded', (id, isLoaded) => {
      const system = isLoaded && getSystem(id);
      if (system) this.#onLoaded(system);
    });
    subscribe('serverLoggedOut', ({ server }) => this.#forget(server.id));
    subscribe('attachAudioInput', (input) => this.#attach(input));
    subscribe('detachAudioInput', () => this.#detach());
    subscribe('modeChange', (changed) => {
      if (changed === this.#mode) return;
      this.#stop();
      this.#mode = changed;
      if (changed === mode.live) this.#play(); // the sound of a search begins with its pictures
    });
    addEventListener('online', () => this.#sound?.hurry());
  }

  #onFormats(formats: readonly string[]): void {
    const name = chooseFormat(formats);
    if (!name) {
      if (this.#sound) this.#detach();
      this.#format = { is: 'none' };
      tellOfNoSound();
      return;
    }
    this.#format = { is: 'chosen', name };
    for (const system of getLoadedSystems()) void listsOf(system).audio.ask();
    if (this.#sound) return;
    this.#play();
    this.#tell();
  }

  #onLoaded(system: SystemRecord): void {
    if (this.#format.is !== 'chosen') return;
    void listsOf(system).audio.ask();
    this.#sound?.hurry();
  }

  #attach(input: AudioDevice): void {
    if (this.#format.is === 'none' || !input.enabled || !input.supportsInput) return;
    if (this.#mode === mode.search && !state.search) return; // recordings must not be taken for what is said now
    this.#listening.set(this.#mode, { input, isTold: false });
    this.#play();
    this.#tell();
  }

  #detach(): void {
    const listening = this.#listening.get(this.#mode);
    if (this.#format.is === 'none' || (this.#mode === mode.configuration && !listening)) return;
    this.#listening.delete(this.#mode);
    this.#stop();
    publish('audioInputDetached', listening?.input);
  }

  #forget(systemId: string): void {
    for (const [of, { input }] of this.#listening) {
      if (input.server.id !== systemId) continue;
      if (of === this.#mode) this.#detach();
      else this.#listening.delete(of);
    }
  }

  #play(): void {
    this.#stop();
    const listening = this.#listening.get(this.#mode);
    const format = this.#format;
    if (!listening || format.is !== 'chosen') return;
    state.audioInput = listening.input;
    const isLive = this.#mode !== mode.search;
    const searchId = isLive ? undefined : state.search?.searchId;
    this.#sound = new Sound({
      getAddress: () => listening.input.getAudio(format.name, searchId),
      format: format.name,
      isLive,
      onPlaying: () => this.#tell(),
      onInterrupted: (reason) => {
        listening.isTold = false;
        publish('audioInputInterrupted', listening.input, reason);
      },
    });
  }

  #stop(): void {
    this.#sound?.stop();
    this.#sound = undefined;
    state.audioInput = undefined;
  }

  #tell(): void {
    const listening = this.#listening.get(this.#mode);
    if (!listening || listening.isTold || !this.#sound) return;
    listening.isTold = true;
    publish('audioInputAttached', listening.input);
  }
}

function learnFormats(service: Service): void {
  const formats = new ListLink<string>({
    keyOf: (format) => format,
    send: (callback) => service.audioInputFormatTypes(callback),
    take: (listed) => void (chooseFormat(listed) && publish('supportedAudioFormatsRetrieved', listed)),
  });
  serviceLinks.audioFormats = formats;
  void formats.ask();
}
