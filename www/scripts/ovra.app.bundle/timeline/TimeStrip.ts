import { watchLoss } from '@brinmoor/renderer/watchLoss';
import { clamp } from 'es-toolkit';
import { findLastPicture, isJustAfter } from '../libs/search/lastPicture';
import type { Metadata } from '../libs/search/Metadata';
import SearchStore from '../stores/SearchStore';
import { beginDrag, dragToTime, endDrag } from '../utils/search/goToTime';
import { countLinesPerLabel, drawScale } from './drawScale';
import { type Look, readLook } from './look';
import { momentText } from './momentText';
import { Rows } from './Rows';
import { getScale, NUMBEROFSCALES } from './scale';
import { getView, timeAt, type View } from './view';
import { FIRST_ZOOM, ZOOM_FACTOR } from './zoom';

/** Milliseconds between the end of what was searched and the moment in which that was asked for. */
const MOMENT = 60_000;

/**
 * What was recorded around the time that is shown. It is drawn past React, at most once in an animation frame, and only
 * when it looks different. A drag moves it at once; everybody else hears of that through `SearchStore`.
 */
export class TimeStrip {
  /** Also the slider that a screen reader knows. */
  readonly #canvas: HTMLCanvasElement;
  /** Where the scale ends: nothing later was searched. */
  #latest = Date.now();
  /** Nobody drags any further. */
  #dragEnd = this.#latest;
  readonly #stopListening = SearchStore.listen(() => this.#follow());
  readonly #sizes = new ResizeObserver(() => this.#resize());
  readonly #stopWatching: () => void;
  #look: Look | undefined;
  #metadata: Metadata | undefined;
  #zoom = FIRST_ZOOM;
  /** How far the user has dragged. */
  #dragged: number | undefined;
  #rows: Rows | undefined;
  #drawn: View | undefined;
  #frame = 0;

  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
    this.#sizes.observe(canvas);
    this.#stopWatching = watchLoss(canvas, () => this.#drawAnew());
  }

  destroy(): void {
    this.release();
    this.#stopListening();
    this.#sizes.disconnect();
    this.#stopWatching();
    cancelAnimationFrame(this.#frame);
  }

  /** @param latest when it was searched, in milliseconds since 1970 */
  show(metadata: Metadata, latest: number): void {
    const until = metadata.coverage.span.end.getTime();
    const last = findLastPicture(metadata.items, SearchStore.getDisplayEnd()?.getTime() ?? latest);
    this.#metadata = metadata;
    this.#latest = latest;
    if (last && isJustAfter(latest, last)) this.#dragEnd = last.time;
    else this.#dragEnd = latest - until < MOMENT ? until : latest;
    this.describe();
    this.#drawAnew();
  }

  /** @param steps positive for a closer view */
  zoomBy(steps: number): void {
    const zoom = clamp(this.#zoom + steps, 0, ZOOM_FACTOR.length - 1);
    if (zoom === this.#zoom) return;
    this.#zoom = zoom;
    this.#drawAnew();
  }

  /** Begins a drag, if none is going on. */
  grab(): void {
    if (this.#dragged !== undefined) return;
    this.#dragged = this.#time;
    beginDrag();
  }

  /** Drags towards later times. @param pixels those of CSS */
  moveByPixels(pixels: number): void {
    const { devicePixelRatio = 1 } = this.#look ?? {}; // that of the canvas, also in a window that has changed its screen
    this.#moveBy(pixels * devicePixelRatio * this.#view.msPerColumn);
  }

  moveByLines(lines: number): void {
    this.#moveBy((lines * this.#view.interval) / NUMBEROFSCALES);
  }

  /** Ends the drag. */
  release(): void {
    if (this.#dragged === undefined) return;
    this.#reportDrag();
    this.#dragged = undefined;
    endDrag();
  }

  /** Tells a screen reader the time. That is for the user's own steps: nobody wants to hear a clock that runs. */
  describe(): void {
    const text = momentText(new Date(this.#time), SearchStore.getClock());
    this.#canvas.setAttribute('aria-valuenow', `${this.#time}`);
    this.#canvas.setAttribute('aria-valuetext', text);
  }

  get #time(): number {
    return this.#dragged ?? SearchStore.getShownTime()?.getTime() ?? this.#latest;
  }

  get #view(): View {
    return getView(this.#time, ZOOM_FACTOR[this.#zoom] ?? 0, this.#canvas.width);
  }

  #moveBy(milliseconds: number): void {
    const before = this.#dragged;
    if (before === undefined) return;
    // A recorder whose clock is ahead has recorded later than that: nothing may jump back then.
    this.#dragged = Math.min(Math.round(before + milliseconds), Math.max(before, this.#dragEnd));
    this.#drawSoon();
  }

  #reportDrag(): void {
    const time = this.#dragged;
    if (time === undefined || time === SearchStore.getSpeedSearchTime()?.getTime()) return;
    dragToTime(new Date(time));
    this.describe();
  }

  /** Moves with the time of the stores, as soon as that makes a pixel. */
  #follow(): void {
    if (this.#view.first !== this.#drawn?.first) this.#drawSoon();
  }

  #resize(): void {
    const look = readLook(this.#canvas);
    this.#look = look;
    this.#canvas.width = Math.round(look.width * look.devicePixelRatio);
    this.#canvas.height = Math.round(look.height * look.devicePixelRatio);
    this.#rows = undefined;
    this.#draw(); // at once, since the canvas is empty now
  }

  #drawAnew(): void {
    this.#rows = undefined;
    this.#drawSoon();
  }

  #drawSoon(): void {
    this.#frame ||= requestAnimationFrame(() => {
      this.#frame = 0;
      this.#draw(); // first of all, so that the strip stays with the finger
      this.#reportDrag();
    });
  }

  #draw(): void {
    const context = this.#canvas.getContext('2d');
    const view = this.#view;
    if (!context || !this.#look || !this.#metadata || view.columns === 0) return;
    this.#drawn = view;
    this.#rows ??= new Rows(this.#look, this.#metadata);
    // Labels reach over the edges, and whether one has room depends on the one before.
    const linesPerLabel = countLinesPerLabel(this.#look);
    const start = timeAt(view, 0) - 2 * linesPerLabel * view.interval;
    const end = Math.min(timeAt(view, view.columns) + view.interval, this.#latest);
    const scale = getScale(start, end, view.interval, SearchStore.getClock(), linesPerLabel);
    context.clearRect(0, 0, this.#canvas.width, this.#canvas.height);
    this.#rows.draw(context, view);
    drawScale(context, this.#look, view, scale);
  }
}
