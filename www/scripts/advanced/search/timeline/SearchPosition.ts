import { isSecondTap } from '@brinmoor/presses';
import { publish, subscribe } from '../../core/bus';
import { timeString } from '../../core/dates';
import { mode, playState } from '../../core/types';
import { topModal } from '../../kit/modal/topModal';
import { onPress } from '../../kit/pointer/onPress';
import { state } from '../../state/state';
import { isWithin } from '../isWithin';
import { frameRecorded } from './frameRecorded';
import { lengthOf, shareAt, shareOn, timeAt, timeOfPress, toSecond } from './span';
import { TimePointer } from './TimePointer';

export type PositionConfig = {
  /** As wide as the scale. */
  readonly slider: HTMLElement;
  readonly ruler: HTMLElement;
  readonly rows: HTMLElement;
};

/** How much of the whole span Page Up and Page Down go. */
const PAGE = 0.1;

const steps = { ArrowLeft: '-1', ArrowUp: '-10', ArrowRight: '+1', ArrowDown: '+10' } as const;

/** Where the arrow keys have a meaning of their own. */
const ownKeys =
  'input, select, textarea, [contenteditable], [role=dialog], [role=tree], [role=menu], [role=grid]';

/** Where the search stands, and how the user moves it: by the pointer, the ruler, the rows and the keyboard. */
export class SearchPosition {
  readonly #scale: HTMLElement;
  readonly #pointer: TimePointer;
  #time: Date | undefined;
  #isScrubbing = false;
  #lastClick: MouseEvent | undefined;

  constructor({ slider, ruler, rows }: PositionConfig) {
    this.#scale = ruler;
    this.#pointer = new TimePointer(slider);
    const { handle } = this.#pointer;
    onPress(handle, ({ clientX }) => this.#scrub(clientX - this.#pointer.x));
    onPress(ruler, () => this.#scrub());
    onPress(rows, () => this.#scrub(), { isInList: true });
    for (const area of [handle, rows]) area.addEventListener('click', (click) => this.#onClick(click));
    handle.addEventListener('keydown', (event) => this.#onPointerKey(event));
    addEventListener('keydown', (event) => this.#onKey(event));
    this.#followMessages();
  }

  #followMessages(): void {
    subscribe('searchTimeUpdated', (time) => {
      this.#time = time;
      if (!this.#isScrubbing) this.draw();
    });
    subscribe('searchInputsSet', () => {
      const { searched } = state;
      if (!searched || !isWithin(this.#time, searched)) this.#time = undefined; // thumbnails tell no other one
    });
    subscribe('panelAttachedItem', () => this.draw());
    subscribe('updateSliderPosition', (x) => {
      const time = this.#findPressed(x - scrollX);
      if (time) publish('setSearchPosition', time, false);
    });
  }

  draw(time = this.#time): void {
    const { searched } = state;
    if (!searched) {
      this.#pointer.hide();
      return;
    }
    const { start, clock, metadata } = searched;
    const isKnown = time !== undefined && time >= start;
    const zone = time && clock.isOfRecorder ? ` (${clock.zoneText(time)})` : '';
    this.#pointer.show(
      isKnown ? shareAt(searched, time) : 0,
      isKnown ? timeString(time, clock) + zone : '',
      state.playState === playState.play,
    );
    if (isKnown && state.modes.main === mode.search) frameRecorded(metadata, time);
  }

  /**
   * Shows the recorded frames below the pointer for as long as it is held, and plays on from where it is let go.
   *
   * @param grip how far beside the pointer it was taken, in pixels: by its time, or by a broad finger
   */
  #scrub(grip = 0) {
    if (!state.searched) return undefined;
    const wasPlaying = state.playState === playState.play;
    let shown: Date | undefined;
    return {
      onStart: () => {
        this.#isScrubbing = true;
        publish('changePlayState', playState.pause);
      },
      onStep: ({ x }: { x: number }) => {
        const { searched } = state; // another one may have come meanwhile
        if (!searched) return;
        const share = Math.min(1, Math.max(0, shareOn(this.#scale, x - grip)));
        const time = toSecond(searched, timeAt(searched, share));
        if (time.getTime() === shown?.getTime()) return;
        shown = time;
        this.draw(time);
        publish('updateSearchFramesForTime', time);
      },
      onEnd: (isDone: boolean) => {
        this.#isScrubbing = false;
        if (isDone && shown) this.#time = shown;
        this.draw();
        if (this.#time) publish('setSearchPosition', this.#time, isDone || wasPlaying);
      },
    };
  }

  /** The second half of a double click does nothing more: many people press twice wherever they are. */
  #onClick(click: MouseEvent): void {
    const isSecond = this.#lastClick && isSecondTap(this.#lastClick, click);
    this.#lastClick = click;
    const time = this.#findPressed(click.clientX);
    if (time && !isSecond) seek(time);
  }

  #findPressed = (x: number): Date | undefined =>
    state.searched && timeOfPress(state.searched, Math.max(0, shareOn(this.#scale, x)));

  #onPointerKey(event: KeyboardEvent): void {
    const { searched } = state;
    if (!searched) return;
    const { start, end } = searched;
    const now = (this.#time ?? start).getTime();
    const page = PAGE * lengthOf(searched);
    const target = { PageUp: now + page, PageDown: now - page, Home: +start, End: +end }[event.key];
    if (target === undefined) return;
    event.preventDefault();
    seek(toSecond(searched, new Date(target)));
  }

  #onKey(event: KeyboardEvent): void {
    const { key, target, defaultPrevented, altKey, ctrlKey, metaKey } = event;
    const step = key in steps ? steps[key as keyof typeof steps] : undefined;
    if (!step || defaultPrevented || altKey || ctrlKey || metaKey || state.modes.main !== mode.search) return;
    if (topModal() || (target instanceof Element && target.closest(ownKeys))) return;
    event.preventDefault();
    publish('stepSearch', step);
  }
}

/** Goes on playing where the search has played. */
function seek(time: Date): void {
  const wasPlaying = state.playState === playState.play;
  publish('changePlayState', playState.pause);
  publish('setSearchPosition', time, wasPlaying);
}
