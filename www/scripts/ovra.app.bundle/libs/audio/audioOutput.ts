import { once } from 'es-toolkit';
import { watchTime } from './watchTime';

/**
 * `stopped`: nothing is to be heard. `locked`: the browser lets no sound begin, or go on after a call, and waits until the user does
 * something with the page. `interrupted`: a call or the like has taken it.
 */
export type OutputState = 'stopped' | 'locked' | 'running' | 'interrupted';

/**
 * Something that is heard. It begins with the context that it gets, and returns what ends it there: after an interruption it begins
 * anew, maybe with another one.
 */
export type Sound = (context: AudioContext) => () => void;

/** What the user does to a page, and browsers take for the permission to play sound. */
const GESTURES = ['pointerup', 'touchend', 'click', 'keydown'] as const;

/**
 * Milliseconds for which it runs on when nobody needs it any more: more often follows, as after a look at a recording, and sound
 * that has to wait for its output begins behind its picture.
 */
const AFTERRUN = 10_000;

/** Only some browsers offer it. `playback` is heard also where an iPhone is set to silent, but closes the microphone. */
type AudioSession = { type: 'auto' | 'playback' };

/** Owns the one audio context with which all sound is played, and replaces it once it is dead. It runs only while somebody needs it. */
export class AudioOutput {
  readonly #listeners = new Set<() => void>();
  /** With what ends each of them while it is heard. */
  readonly #sounds = new Map<Sound, (() => void) | undefined>();
  #context: AudioContext | undefined;
  /** Whether the browser lets sound begin: it may never have done so, or want another gesture after a call. */
  #permission: 'awaited' | 'given' | 'lost' = 'awaited';
  #holds = 0;
  #talks = 0;
  readonly #afterTalk: (() => void)[] = [];
  #told: OutputState = 'stopped';

  constructor() {
    // It is silent, but begins and ends with each context like whatever is heard.
    this.#sounds.set(
      watchTime(() => this.#replace()),
      undefined,
    );
    for (const gesture of GESTURES) window.addEventListener(gesture, this.#onUser, true);
    document.addEventListener('visibilitychange', this.#onUser);
  }

  getState(): OutputState {
    const state = this.#context?.state;
    if (state === 'running') return 'running';
    if (state === 'suspended' && this.#permission !== 'given') return 'locked';
    return state === 'interrupted' && this.#holds > 0 ? 'interrupted' : 'stopped';
  }

  /** Whether the user has let sound begin in this run. A call that has ended it since is no refusal. */
  wasPermitted(): boolean {
    return this.#permission !== 'awaited';
  }

  /**
   * Has it run until the returned function is called, which also ends the sound. Where it is locked, that takes a gesture of the user:
   * this one, or the next.
   */
  hold(sound?: Sound): () => void {
    this.#holds += 1;
    this.#context ??= this.#open();
    if (sound) this.#sounds.set(sound, undefined);
    this.#follow();
    return once(() => {
      if (sound) {
        this.#sounds.get(sound)?.();
        this.#sounds.delete(sound);
      }
      setTimeout(() => {
        this.#holds -= 1;
        this.#follow();
      }, AFTERRUN);
    });
  }

  /** To be called within a gesture of the user after which something may be heard. */
  unlock(): void {
    this.hold()();
  }

  /** Leaves the microphone to the user until the returned function is called. */
  letTalk(): () => void {
    this.#talks += 1;
    this.#chooseSession();
    return once(() => {
      this.#talks -= 1;
      this.#chooseSession();
      if (this.#talks === 0) for (const play of this.#afterTalk.splice(0)) play();
    });
  }

  /** Calls at once, or when the user has finished talking: the microphone would carry what is played to whoever hears them. */
  whenNobodyTalks(play: () => void): void {
    if (this.#talks === 0) play();
    else this.#afterTalk.push(play);
  }

  /** Calls after every change of the state, until the returned function is called. */
  listen(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #open(): AudioContext {
    const context = new AudioContext();
    context.onstatechange = this.#follow;
    return context;
  }

  /** A browser may let another context run at once, so the sounds must have ended by then. */
  #replace(): void {
    const former = this.#context;
    this.#endSounds();
    if (former) former.onstatechange = null;
    void former?.close();
    this.#context = this.#open();
    this.#permission = 'lost';
    this.#follow();
  }

  readonly #follow = () => {
    const context = this.#context;
    this.#chooseSession();
    if (context?.state === 'running') {
      this.#permission = 'given';
      this.#beginSounds(context);
      if (this.#holds === 0) void context.suspend();
    } else {
      this.#endSounds();
      if (context?.state === 'interrupted' && this.#permission === 'given') this.#permission = 'lost';
      if (context?.state === 'suspended' && this.#isWanted()) this.#resume();
    }

    const told = this.getState();
    if (told === this.#told) return;
    this.#told = told;
    for (const listener of this.#listeners) listener();
  };

  #beginSounds(context: AudioContext): void {
    for (const [sound, end] of this.#sounds) this.#sounds.set(sound, end ?? sound(context));
  }

  #endSounds(): void {
    for (const [sound, end] of this.#sounds) {
      this.#sounds.set(sound, undefined);
      end?.();
    }
  }

  /** During a call, nothing but the user is a reason to ask for the sound: an iPhone that was asked in vain may leave the context dead. */
  readonly #onUser = () => {
    if (this.#isWanted() && !document.hidden && this.#context?.state !== 'running') this.#resume();
  };

  /** Also by whoever would otherwise be asked for the permission: only an attempt tells whether the browser has to have it. */
  #isWanted(): boolean {
    return this.#holds > 0 || this.getState() === 'locked';
  }

  #resume(): void {
    this.#context?.resume().catch(() => {}); // refused without a gesture. The state tells whether it has worked.
  }

  #chooseSession(): void {
    const { audioSession } = navigator as { audioSession?: AudioSession };
    if (audioSession) audioSession.type = this.#holds > 0 && this.#talks === 0 ? 'playback' : 'auto';
  }
}

export const audioOutput = new AudioOutput();
