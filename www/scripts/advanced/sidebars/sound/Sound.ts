import { endingWith } from '@brinmoor/renderer/endingWith';
import { pauseAfter } from '@brinmoor/renderer/parts';
import { audioInputStreamFormatTypes } from '../../../api-v2/head/mediaTypes';
import { subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { canFeed, feedPlayer } from './feedPlayer';

/** Milliseconds until the first sound. Some browsers wait for 32 KB, which a low bit rate takes long to bring. */
const START_PATIENCE = 30_000;
/** By how many milliseconds sound may fall behind before it begins anew. */
const MOST_LATE = 5000;
/** Seconds of live sound that a player keeps for pieces that come late, until one comes later than that. */
const RESERVE = 0.5;
const MOST_RESERVE = 2;
/** Seconds beyond its reserve with which it begins to catch up: a stall leaves it as far behind. */
const SURPLUS = 0.5;
/** Faster than this, voices sound hurried. */
const CATCH_UP_SPEED = 1.1;
/** By how many milliseconds recorded sound may be apart from its pictures. */
const MOST_APART = 500;
/** Milliseconds of recorded sound that stay ahead when it leaps to its pictures. */
const LEAP_RESERVE = 200;
/** So often in a row it is seen apart from them before it begins anew: one look may have come late. */
const LOOKS_APART = 2;
/** Milliseconds between two looks at how late it is. */
const LOOK_INTERVAL = 1000;

export type SoundOptions = {
  /** One of `audioInputStreamFormatTypes`. */
  readonly format: string;
  /** Asked anew for each attempt, since the session in it may be another one by then. It throws while the input is switched off. */
  readonly getAddress: () => string;
  /** Live sound catches up with the present, and that of a search keeps to its pictures. */
  readonly isLive: boolean;
  readonly onPlaying?: () => void;
  /** Nothing is heard for now, since the sound has broken off, or the browser or a key holds it back. The user reads which. */
  readonly onInterrupted?: (reason: string) => void;
};

/** Plays a stream of sound in the browser's own player, from its construction until `stop`. */
export class Sound {
  readonly #options: SoundOptions;
  readonly #player = new Audio();
  readonly #life = new AbortController();
  /** When the stream was asked for, and when its first sound was heard, as `performance.now` counts. */
  #begin: { readonly askedAt: number; readonly heardAt?: number } = { askedAt: 0 };
  /** Ends the present attempt. */
  #attempt = new AbortController();
  /** Whether its player gets each piece as soon as that has come. */
  #isFed = false;
  #reserve = RESERVE;
  /** The time of the pictures when recorded sound was asked for, which is that of its first piece. */
  #origin: number | undefined;
  /** How often in a row it was seen apart from them. */
  #looksApart = 0;
  /** Runs between two attempts. */
  #pause: number | undefined;
  #pauses = 0;

  constructor(options: SoundOptions) {
    this.#options = options;
    const { signal } = this.#life;
    this.#player.addEventListener('playing', () => this.#onPlaying(), { signal });
    for (const name of ['error', 'ended']) {
      this.#player.addEventListener(name, () => this.#onBroken(), { signal });
    }
    this.#player.addEventListener('waiting', () => this.#onStall(), { signal });
    this.#player.addEventListener('pause', () => this.#onPause(), { signal });
    const timer = setInterval(() => {
      if (this.#isLate()) this.#onBroken();
      else this.#catchUp();
    }, LOOK_INTERVAL);
    signal.addEventListener('abort', () => clearInterval(timer));
    if (!options.isLive) subscribe('searchTimeUpdated', (time) => this.#followPictures(+time), signal);
    this.#ask();
  }

  stop(): void {
    this.#life.abort();
    clearTimeout(this.#pause);
    this.#letGo();
  }

  /** Ends the pause between two attempts: there is reason to hope. */
  hurry(): void {
    if (this.#pause !== undefined) this.#ask();
  }

  #ask(): void {
    clearTimeout(this.#pause);
    this.#pause = undefined;
    this.#begin = { askedAt: performance.now() };
    this.#origin = undefined;
    const { getAddress, format } = this.#options;
    let address: string;
    try {
      address = getAddress();
    } catch {
      this.#onBroken(); // it may be switched on again
      return;
    }
    this.#attempt = endingWith(this.#life.signal);
    this.#isFed = format === audioInputStreamFormatTypes.mp3 && canFeed();
    const playByItself = () => {
      this.#isFed = false;
      this.#play(address);
    };
    if (this.#isFed) this.#play(feedPlayer(this.#player, address, this.#attempt.signal, playByItself));
    else this.#play(address);
  }

  #play(address: string): void {
    this.#player.src = address;
    this.#player.play().catch(({ name }: Error) => {
      if (name === 'NotAllowedError' && !this.#life.signal.aborted) this.#waitForUser();
    });
  }

  /** Browsers let a page make no sound before its user has done something there. */
  #waitForUser(): void {
    this.#letGo();
    const waiting = endingWith(this.#life.signal);
    const { signal } = waiting;
    for (const name of ['pointerup', 'keydown']) {
      const begin = () => {
        waiting.abort();
        this.#ask();
      };
      addEventListener(name, begin, { signal, capture: true });
    }
    this.#options.onInterrupted?.(_('Paused'));
  }

  #onPlaying(): void {
    this.#pauses = 0;
    const { askedAt, heardAt = performance.now() - this.#player.currentTime * 1000 } = this.#begin;
    this.#begin = { askedAt, heardAt };
    this.#options.onPlaying?.();
  }

  #isLate(): boolean {
    if (this.#player.paused) return false; // its user may have paused it with a key
    const { askedAt, heardAt } = this.#begin;
    const late = performance.now() - (heardAt ?? askedAt) - this.#player.currentTime * 1000;
    return late > (heardAt === undefined ? START_PATIENCE : MOST_LATE);
  }

  /** Whatever a player has to wait for is heard later from then on. */
  #catchUp(): void {
    const { buffered, currentTime } = this.#player;
    if (!this.#options.isLive || !this.#isFed || buffered.length === 0) return;
    const surplus = buffered.end(buffered.length - 1) - currentTime - this.#reserve;
    if (surplus > SURPLUS) this.#player.playbackRate = CATCH_UP_SPEED;
    else if (surplus <= 0) this.#player.playbackRate = 1;
  }

  /** Once the pictures of a recording have waited, or leapt over a gap, or its sound has waited, the sound begins anew. */
  #followPictures(time: number): void {
    const { askedAt, heardAt } = this.#begin;
    const { paused, readyState, currentTime } = this.#player;
    this.#origin ??= time - (performance.now() - askedAt);
    if (heardAt === undefined || paused || readyState < HTMLMediaElement.HAVE_FUTURE_DATA) return;
    const late = time - currentTime * 1000 - this.#origin;
    this.#looksApart = Math.abs(late) > MOST_APART ? this.#looksApart + 1 : 0;
    if (this.#looksApart < LOOKS_APART) return;
    const hasBegunLate = late > 0 && late < heardAt - askedAt + MOST_APART;
    if (hasBegunLate) {
      this.#leap(late); // another stream would begin no sooner
      return;
    }
    this.#letGo();
    this.#ask();
  }

  /** Leaves out what should have been heard already, as far as the sound has come. Only a player that is fed can do that. */
  #leap(late: number): void {
    const { buffered, currentTime } = this.#player;
    const { askedAt, heardAt = askedAt } = this.#begin;
    if (!this.#isFed || buffered.length === 0) return;
    const ahead = (buffered.end(buffered.length - 1) - currentTime) * 1000;
    const distance = Math.min(late, ahead - LEAP_RESERVE);
    if (distance < MOST_APART) return;
    this.#player.currentTime += distance / 1000;
    this.#begin = { askedAt, heardAt: heardAt - distance };
  }

  #onStall(): void {
    if (this.#begin.heardAt !== undefined) this.#reserve = Math.min(2 * this.#reserve, MOST_RESERVE);
  }

  /** A key can also have it go on. Whatever else pauses the player takes its source. */
  #onPause(): void {
    const { paused, ended } = this.#player;
    if (paused && !ended && this.#player.hasAttribute('src')) this.#options.onInterrupted?.(_('Paused'));
  }

  #onBroken(): void {
    this.#letGo();
    this.#pause = window.setTimeout(() => this.#ask(), pauseAfter(this.#pauses++));
    this.#options.onInterrupted?.(_('Connecting…'));
  }

  /** A player that is only paused goes on receiving. */
  #letGo(): void {
    this.#attempt.abort();
    this.#player.pause();
    this.#player.removeAttribute('src');
    this.#player.load();
  }
}
