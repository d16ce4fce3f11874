import { once } from 'es-toolkit';
import { UxConstants } from '../UxConstants';

/**
 * `stopped`: nothing is to be heard. `locked`: the browser has let no sound begin so far, and waits until the user does something
 * with the page. `interrupted`: a call or the like has taken it, and it goes on afterwards.
 */
export type OutputState = 'stopped' | 'locked' | 'running' | 'interrupted';

/** What the user does to a page, and browsers take for the permission to play sound. */
const GESTURES = ['pointerup', 'touchend', 'click', 'keydown'] as const;

/**
 * Milliseconds for which it runs on when nobody needs it any more: more often follows, as after a look at a recording, and sound
 * that has to wait for its output begins behind its picture.
 */
const AFTERRUN = 10_000;

/** Only some browsers offer it. `playback` is heard also where an iPhone is set to silent, but closes the microphone. */
type AudioSession = { type: 'auto' | 'playback' };

/** Owns the one audio context with which all sound is played. It runs only while somebody needs it. */
export class AudioOutput {
  readonly #listeners = new Set<() => void>();
  #context: AudioContext | undefined;
  #hasRun = false;
  #holds = 0;
  #talks = 0;
  readonly #afterTalk: (() => void)[] = [];
  #told: OutputState = 'stopped';
  /** Aborted when nothing is in the way any more. */
  #obstacle: AbortController | undefined;

  get context(): AudioContext {
    if (!this.#context) {
      this.#context = new AudioContext();
      this.#context.onstatechange = this.#follow;
    }
    return this.#context;
  }

  getState(): OutputState {
    if (!this.#context) return 'stopped';
    if (this.#context.state === 'running') return 'running';
    if (!this.#hasRun) return 'locked';
    return this.#holds > 0 ? 'interrupted' : 'stopped';
  }

  /** Has it run until the returned function is called. Where it is locked, that takes a gesture of the user: this one, or the next. */
  hold(): () => void {
    this.#holds += 1;
    void this.context;
    this.#follow();
    return once(() => {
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

  readonly #follow = () => {
    this.#hasRun ||= this.#context?.state === 'running';
    this.#chooseSession();
    if (this.#holds > 0) this.#resume();
    else if (this.#context?.state === 'running') void this.#context.suspend();

    const state = this.getState();
    if (state === this.#told) return;
    this.#told = state;
    this.#obstacle?.abort();
    if (state === 'locked' || state === 'interrupted') this.#obstacle = this.#overcome(state);
    for (const listener of this.#listeners) listener();
  };

  /** Not every browser goes on by itself after an interruption, nor tells of its end. */
  #overcome(state: OutputState): AbortController {
    const obstacle = new AbortController();
    const { signal } = obstacle;
    for (const gesture of GESTURES) window.addEventListener(gesture, this.#resume, { capture: true, signal });
    if (state === 'interrupted') {
      const timer = setInterval(this.#resume, UxConstants.interval.medium);
      signal.addEventListener('abort', () => clearInterval(timer));
    }
    return obstacle;
  }

  readonly #resume = () => {
    // Refused without a gesture. The state tells whether it has worked.
    if (this.#context?.state !== 'running') this.#context?.resume().catch(() => {});
  };

  #chooseSession(): void {
    const { audioSession } = navigator as { audioSession?: AudioSession };
    if (audioSession) audioSession.type = this.#holds > 0 && this.#talks === 0 ? 'playback' : 'auto';
  }
}

export const audioOutput = new AudioOutput();
