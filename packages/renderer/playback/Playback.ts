import type { Candidate } from '../engines/candidates';
import type { FrameClock } from '../engines/Engine';
import type { Group, Member } from '../groups/Group';
import { followConnection, followNetwork } from '../network/newNetwork';
import type { FailureState, Setback } from '../network/StreamFailure';
import type { PlaybackState } from '../PlaybackState';
import type { Source } from '../Source';
import type { OwnSize, Size } from '../screen/geometry';
import type { Screen } from '../screen/Screen';
import { openInPassing } from '../timing/inPassing';
import { pauseAfter } from '../timing/pauses';
import { frameIntervalOf, mayHaveVideoAt } from '../timing/sourceTimes';
import { COVERED_REST, PATIENCE, POSTPONEMENT, RETRY, SIZE_REST } from '../tuning';
import type { Choice, NoChoice } from './Choice';
import { LastShown } from './LastShown';
import { Refusal } from './Refusal';
import { Relay } from './Relay';

type PlaybackOptions = {
  choice: Choice;
  group: Group;
  screen: Screen;
  onFrame(time: number, clock: FrameClock): void;
  /** The screen is black from now on. */
  onBlank(): void;
  /** With the candidate that the state is about, where there is one. */
  onState(state: PlaybackState, candidate: Candidate | undefined): void;
};

const isFar = (wanted: number, shown: number, patience = PATIENCE.recordedLate): boolean =>
  Math.abs(wanted - shown) >= patience;

/** Plays one list of candidates on one screen: opens what the group wants to see, and tries again when that fails. */
export class Playback implements Member {
  readonly #options: PlaybackOptions;
  readonly #life = new AbortController();
  #state: PlaybackState | undefined;
  #isUpdateDue = false;
  #showsStills = false;
  #covering: number | undefined;
  #sizing: number | undefined;
  /** The size for which a candidate is chosen, while it is at rest. */
  #surface: Size | undefined;
  /** What the open stream, or the pause, was begun for. */
  #course = '';
  #activity:
    | { name: 'idle' }
    | { name: 'pausing'; end(): void }
    | { name: 'streaming'; relay: Relay; end(): void } = { name: 'idle' };
  readonly #lastShown: LastShown;
  /** What the screen shows of this list: when it was recorded, and which position of the group it was meant for. */
  #picture: { time: number; position: number | undefined } | undefined;
  /** A candidate that has shown frames is opened once more before it counts as failed. */
  #mayReopen = false;
  #reopened: { candidate: Candidate; at: number } | undefined;
  #pausesInVain = 0;
  readonly #refusal = new Refusal();

  constructor(options: PlaybackOptions) {
    const { signal } = this.#life;
    this.#options = options;
    this.#lastShown = new LastShown(options.group, options.screen);
    signal.addEventListener('abort', options.group.join(this));
    signal.addEventListener(
      'abort',
      options.screen.watchSize(() => this.onResize()),
    );
    signal.addEventListener(
      'abort',
      options.screen.watchLoss(() => this.refresh()),
    );
    const reconsider = () => {
      options.choice.reconsider();
      this.#updateSoon();
    };
    const beginAnew = () => {
      options.choice.endPauses();
      this.tryAgain();
      reconsider();
    };
    const followPage = () => {
      if (document.hidden) options.screen.shrink();
      beginAnew();
    };
    document.addEventListener('visibilitychange', followPage, { signal });
    followNetwork(beginAnew, signal);
    followConnection(reconsider, signal);
    this.#updateSoon(openInPassing);
  }

  destroy(): void {
    clearTimeout(this.#covering);
    clearTimeout(this.#sizing);
    this.#life.abort();
    this.#endActivity();
  }

  /** Rests after a while for as long as something else lies over the player. */
  setCovered(isCovered: boolean): void {
    const { screen } = this.#options;
    clearTimeout(this.#covering);
    if (isCovered) this.#covering = window.setTimeout(() => this.#rest(), COVERED_REST);
    else if (screen.isCovered) {
      screen.isCovered = false;
      this.#updateSoon();
    }
  }

  #rest(): void {
    const { screen } = this.#options;
    screen.isCovered = true;
    screen.shrink();
    this.#updateSoon();
  }

  /** Opens nothing for as long as the application shows pictures of its own. */
  setShowsStills(showsStills: boolean): void {
    if (showsStills === this.#showsStills) return;
    this.#showsStills = showsStills;
    this.refresh();
  }

  /** Shows a picture that the application has loaded, or that nothing is recorded at a time. */
  showStill(time: number, still?: { picture: ImageBitmap; camera: OwnSize }): void {
    if (!this.#showsStills) return;
    if (still) {
      this.#options.screen.show(still.picture, still.camera);
      this.#onFrame(time, false, 'recorder');
    } else {
      this.#showNothing();
    }
  }

  /** The application's next picture should have come by now, or can't be had. */
  awaitStill(missed?: number): void {
    if (!this.#showsStills) return;
    if (missed !== undefined && this.#picture && isFar(missed, this.#picture.time)) this.#blank();
    this.#onLate();
  }

  /** More is known of the same streams. What is played goes on. */
  update(candidates: readonly Candidate[]): void {
    this.#options.choice.update(candidates);
    if (this.#state === 'noVideoAvailable') {
      this.#endActivity();
      this.#lastShown.forget();
    }
    this.#updateSoon();
  }

  onGroupChange(): void {
    this.#updateSoon();
  }

  /** The panel shows its picture in another size. Another stream may fill it once that has come to rest. */
  onResize(): void {
    this.#updateSoon();
    clearTimeout(this.#sizing);
    this.#sizing = window.setTimeout(() => {
      this.#surface = undefined;
      this.#updateSoon();
    }, SIZE_REST);
  }

  /** What a stopped recording shows of its time has changed, or is lost. */
  refresh(): void {
    this.#lastShown.outdate();
    this.#updateSoon();
  }

  getFrameInterval(): number | undefined {
    const source = this.getSource();
    return source && frameIntervalOf(source);
  }

  getSource(): Source | undefined {
    return this.#candidate?.source;
  }

  /** What is played, or would be. */
  get #candidate(): Candidate | undefined {
    return this.#activity.name === 'streaming' ? this.#activity.relay.candidate : this.#options.choice.chosen;
  }

  tryAgain(): void {
    if (this.#activity.name === 'pausing') this.#endPause();
  }

  /** Changes come in bunches, such as a new list with a new speed: only what holds after the last one is opened. */
  #updateSoon(schedule: (job: () => void) => void = queueMicrotask): void {
    if (this.#isUpdateDue) return;
    this.#isUpdateDue = true;
    schedule(() => {
      this.#isUpdateDue = false;
      if (!this.#life.signal.aborted) this.#update();
    });
  }

  #update(): void {
    const { choice, group, screen } = this.#options;
    const course = `${group.position} ${group.speed} ${document.hidden} ${screen.isCovered} ${this.#showsStills}`;
    if (course !== this.#course) this.#endActivity();
    this.#course = course;
    if (this.#activity.name === 'pausing') return;

    this.#surface ??= screen.getSurface();
    const wanted = choice.isUnwanted
      ? 'unwanted'
      : this.#surface && choice.choose(this.#surface, group.now());
    if (this.#activity.name === 'streaming') {
      if (typeof wanted === 'object' && this.#canHandOver(this.#activity.relay, wanted)) {
        this.#activity.relay.handOverTo(wanted);
        return;
      }
      this.#endActivity();
    }
    if (!wanted || wanted === 'unwanted' || screen.isCovered) group.noteNoFrame(this);
    if (wanted === 'unwanted') this.#report('noSource');
    else if (typeof wanted === 'string') this.#onNothingLeft(wanted);
    else if (wanted && this.#isWanted(wanted)) this.#open(wanted);
    else this.#onIdle();
  }

  /** What is seen goes on until there is something better, unless its recording ends here. */
  #canHandOver({ candidate }: Relay, next: Candidate): boolean {
    const { group } = this.#options;
    return candidate === next || (group.speed > 0 && mayHaveVideoAt(candidate.source, group.now()));
  }

  /** Nothing is fetched for a hidden page. A stopped recording wants the one frame at which it stands. */
  #isWanted({ source }: Candidate): boolean {
    const { group, screen } = this.#options;
    if (document.hidden || screen.isCovered || this.#showsStills || group.position === undefined)
      return false;
    if (group.speed > 0) return true;
    return group.kind !== 'live' && this.#lastShown.isStale(source);
  }

  #open(candidate: Candidate): void {
    const { choice, group, screen } = this.#options;
    this.#lastShown.noteRequest(candidate.source);
    // A recorded picture stays true after a seek; its stream tells when the next one takes too long.
    if (group.kind === 'live' || this.#lastShown.isEmpty) this.#onLate();
    const isReopened = this.#reopened?.candidate === candidate && !this.#mayReopen;
    const relay = new Relay(candidate, {
      group,
      screen,
      measure: (next) => choice.measure(next, isReopened && next === candidate),
      listeners: {
        onFrame: (time, isLate, clock) => {
          choice.noteFrame(relay.candidate);
          this.#onFrame(time, isLate, clock);
        },
        onNothingRecorded: () => this.#onNothingRecorded(),
        onPostponed: () => this.#onPostponed(),
        onUnreadable: () => group.noteNoFrame(this),
        onMissing: () => this.#refusal.passesOver(group.now()) || group.noteMissing(this),
        onLate: () => this.#onLate(),
        onFailure: (state, setback) => this.#onFailure(relay.candidate, state, setback),
      },
      onSuccession: (before, next) => choice.noteSuccession(before, next),
      onTooMuch: (present) => {
        choice.noteTooMuch(present);
        this.#updateSoon();
      },
      onNextFailure: (next, setback) => {
        choice.setAside(next, setback);
        this.#updateSoon();
      },
    });
    this.#activity = { name: 'streaming', relay, end: () => relay.end() };
  }

  /** One that plays badly gives way to another one, if there is any, and one that plays well to a larger one, if that is of use. */
  #wantsAnother(): boolean {
    const { choice, group } = this.#options;
    const candidate = this.#candidate;
    if (group.kind !== 'live' || !candidate) return false;
    return choice.giveUpBad(candidate) || choice.tryLarger(candidate);
  }

  #onIdle(): void {
    const { group } = this.#options;
    if (!this.#state) this.#report('noVideo');
    else if (this.#state === 'ok' && group.kind === 'live' && group.speed > 0) this.#report('awaiting');
  }

  #onFrame(time: number, isLate: boolean, clock: FrameClock): void {
    const { choice, group, onFrame } = this.#options;
    if (group.speed === 0) this.#endActivity();
    else if (choice.takeBack() || this.#wantsAnother()) this.#updateSoon();
    this.#lastShown.note(time);
    this.#picture = { time, position: group.position };
    this.#mayReopen = true;
    this.#pausesInVain = 0;
    this.#refusal.end();
    group.noteFrame(this);
    this.#report(isLate ? 'awaiting' : 'ok');
    try {
      onFrame(time, clock);
    } catch (error) {
      reportError(error); // the application's own: the stream must neither fail for it nor hide it
    }
    this.#moveOn();
  }

  #onNothingRecorded(): void {
    if (!this.#moveOn()) this.#showNothing();
  }

  /** The time waits for the frame, unless others have theirs. */
  #onPostponed(): void {
    this.#hideWrongPicture();
    this.#report('awaiting');
    this.#options.group.noteMissing(this);
    this.#pause(pauseAfter(this.#pausesInVain++, POSTPONEMENT));
  }

  /** What comes next may be recorded elsewhere, and the last picture stays until it is there. */
  #moveOn(): boolean {
    if (this.#options.group.kind !== 'recorded') return false;
    const before = this.#activity;
    this.#update();
    return this.#activity !== before;
  }

  #showNothing(): void {
    const { group } = this.#options;
    this.#lastShown.note(group.now());
    this.#blank();
    group.noteNoFrame(this);
    if (this.#state !== 'sourcesExhausted') this.#report('noVideoAvailable');
  }

  /** A recorded picture must not pass for that of another time. While it plays, the time may still come back to it. */
  #hideWrongPicture(): void {
    const { group } = this.#options;
    if (group.kind === 'live' || this.#showsStills || !this.#picture) return;
    const { time, position } = this.#picture;
    const patience = position === group.position ? PATIENCE.silence : PATIENCE.recordedLate;
    if (isFar(group.now(), time, patience)) this.#blank();
  }

  #blank(): void {
    this.#picture = undefined;
    this.#options.screen.blank();
    this.#options.onBlank();
  }

  /** A failure stays on the screen while the next candidate is opened, so that overlays don't flicker. */
  #onLate(): void {
    this.#hideWrongPicture();
    if (!this.#state || this.#state === 'noVideo' || this.#state === 'ok' || this.#hasLeftGap())
      this.#report('awaiting');
  }

  /** In the gap itself nothing is late, also while the time waits for another camera. */
  #hasLeftGap(): boolean {
    const { group } = this.#options;
    const isGapShown = this.#state === 'noVideoAvailable' && group.kind !== 'live';
    return isGapShown && this.#candidate !== undefined && mayHaveVideoAt(this.#candidate.source, group.now());
  }

  #onFailure(candidate: Candidate, state: FailureState, setback: Setback): void {
    if (this.#mayReopen && state === 'retrievalError' && this.#options.choice.isWorthReopening(candidate)) {
      const now = performance.now();
      const pause = Math.max(
        0,
        (this.#reopened?.at ?? Number.NEGATIVE_INFINITY) + RETRY.reopenInterval - now,
      );
      this.#reopened = { candidate, at: now + pause };
      this.#onLate();
      this.#pause(pause);
    } else {
      this.#hideWrongPicture();
      if (this.#state !== 'sourcesExhausted') this.#report(state);
      this.#options.choice.setAside(candidate, setback);
      this.#reopened = undefined;
      this.#pause(0);
    }
    this.#mayReopen = false;
  }

  #onNothingLeft(reason: Exclude<NoChoice, 'unwanted'>): void {
    const { group } = this.#options;
    this.#report('sourcesExhausted');
    if (reason !== 'exhausted' && group.kind === 'recorded' && group.speed > 0) this.#onRefusal(reason);
    else if (group.kind !== 'live' || group.speed > 0) this.#pause(pauseAfter(this.#pausesInVain++));
  }

  #onRefusal(reason: 'refused' | 'loggedOut'): void {
    const { choice, group } = this.#options;
    const now = group.now();
    const nextStart = choice.findNextStart(now);
    const patience = reason === 'refused' ? RETRY.refusedPause : PATIENCE.login;
    if (this.#refusal.note(nextStart, patience) === 'passedOver') {
      this.#showNothing();
      this.#pause(Math.min(RETRY.refusedPause, (nextStart + 1 - now) / group.speed));
    } else if (reason === 'refused') {
      group.noteMissing(this);
      this.#pause(RETRY.refusedPause);
    } else {
      this.#pause(pauseAfter(this.#pausesInVain++)); // the group goes back to the last picture by itself
    }
  }

  #pause(milliseconds: number): void {
    this.#endActivity();
    const timer = setTimeout(() => this.#endPause(), milliseconds);
    this.#activity = { name: 'pausing', end: () => clearTimeout(timer) };
  }

  #endPause(): void {
    this.#endActivity();
    this.#updateSoon();
  }

  #endActivity(): void {
    if (this.#activity.name !== 'idle') this.#activity.end();
    this.#activity = { name: 'idle' };
  }

  #report(state: PlaybackState): void {
    if (state === this.#state) return;
    this.#state = state;
    // The picture of the list before, which may be another camera's, stays only while the next one is on its way.
    if (!this.#picture && state !== 'awaiting' && state !== 'noVideo') this.#blank();
    this.#options.onState(state, this.#candidate);
  }
}
