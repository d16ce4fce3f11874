/*
 * Draws the ruler of a search and keeps it in step with the span being shown. Messages from the
 * bus set the time marks, the marks of an export and the slices of thumbnails, and the drawing
 * methods place them as shares of the width. Clicks on the buttons and the ruler only publish
 * requests; a changed span comes back as a message and is then drawn. Time marks are listed for
 * the whole span first and then thinned out to fit the width, so a resize needs no new list.
 */
import { html, render } from 'lit-html';
import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { canLengthen, canShorten } from '../../core/limits';
import { searchMode } from '../../core/types';
import { getSearchClock } from '../../state/searched';
import { state } from '../../state/state';
import { lastHours } from '../lastHours';
import { isOnLaterDay } from '../run/ranges';
import { listRulerMarks, type RulerMark, thinOut } from './rulerMarks';
import { SearchTimelineMenu } from './SearchTimelineMenu';
import { lengthOf, type Span, shareAt } from './span';

export type TimelineConfig = NodeConfig & { initialStart?: Date; initialEnd?: Date };

/** What lies on the ruler for the frames of a thumbnail search: each stands for as many seconds. */
type Thumbnails = { readonly count: number; readonly interval: number; readonly highlighted?: number };

/** The ruler above the rows of a search, with the marks of an export and of thumbnails, and the buttons that change its span. */
export class SearchTimeline {
  readonly #bar: HTMLElement;
  readonly #ruler: HTMLElement;
  /** What a host page has the ruler show until something has been searched. */
  readonly #initial: Span | undefined;
  /**
   * All marks of the span, before any is thinned out. They are kept so that a wider ruler can get
   * its labels back.
   */
  #marks: readonly RulerMark[];
  /** Those marks, with the labels that there is room for. */
  #shownMarks: readonly RulerMark[] = [];
  #thumbnails: Thumbnails | undefined;

  constructor({ node, initialStart, initialEnd }: TimelineConfig) {
    this.#bar = elementOf(node);
    this.#ruler = this.#find('.timeline');
    // Both ends are needed: with only one of them given, the ruler falls back to the last hours.
    this.#initial = initialStart && initialEnd && { start: initialStart, end: initialEnd };
    // Reads the span, so the initial one must be set by now.
    this.#marks = listRulerMarks(this.#span, getSearchClock());
    this.#attachButtons();
    this.#followMessages();
    new SearchTimelineMenu({ node });
    // The second half of a double click has detail 2 and is left out. The place is sent relative
    // to the page, and the receiver takes off the scrolling.
    this.#ruler.addEventListener('click', ({ pageX, detail }) => {
      if (state.searched && detail < 2) publish('updateSliderPosition', pageX, false);
    });
    // The constructor draws nothing itself: the observer also reports the first size, and that
    // brings the first drawing.
    new ResizeObserver(() => this.#fit()).observe(this.#ruler);
  }

  /**
   * What was searched goes before what the host page asked for. The last hours are worked out anew
   * at each reading.
   */
  get #span(): Span {
    return state.searched ?? this.#initial ?? lastHours();
  }

  #find(selector: string): HTMLElement {
    // A bar without such an element gets one outside the document, so what is drawn there is not
    // seen.
    return this.#bar.querySelector<HTMLElement>(selector) ?? document.createElement('div');
  }

  #attachButtons(): void {
    const onClick = (selector: string, act: () => void) => {
      // The same command may have several buttons, such as the two for zooming in, and each gets
      // the listener.
      for (const button of this.#bar.querySelectorAll(selector)) button.addEventListener('click', act);
    };
    onClick('#shiftLeft', () => publish('shiftSearch', 'shiftLeft'));
    onClick('#shiftRight', () => publish('shiftSearch', 'shiftRight'));
    onClick('#zoomIn1, #zoomIn2', () => publish('zoomSearch', true));
    onClick('#zoomOut1, #zoomOut2', () => publish('zoomSearch', false));
  }

  #followMessages(): void {
    subscribe('searchInputsSet', () => this.#show());
    // A search has a fixed span, so only a ruler without one is drawn again.
    subscribe('modeChange', () => state.searched || this.#show()); // time has gone on
    for (const [name, mark] of [
      ['videoExportStartTimeSet', this.#find('.exportStart')],
      ['videoExportEndTimeSet', this.#find('.exportEnd')],
    ] as const) {
      subscribe(name, (time) => {
        mark.hidden = !time;
        if (time) mark.style.left = toPercent(shareAt(this.#span, time));
      });
    }
    subscribe('searchModeChange', (changed) => {
      if (changed === searchMode.timeline) this.#showThumbnails(undefined);
    });
    subscribe('thumbnailMarkOnTimeline', ({ length: count }, interval) =>
      this.#showThumbnails({ count, interval }),
    );
    subscribe('changeTimelineBackground', (panel, interval) => {
      const isSearched = state.modes.search === searchMode.thumbnail;
      // The panel is made a number because drawing compares it strictly with the index of a slice.
      this.#highlight(isSearched ? Number(panel) : undefined, interval);
    });
    subscribe('removeTimelineBackground', () => this.#highlight(undefined));
  }

  #show(): void {
    // The new list must be there before the labels are fitted. Fitting draws nothing when the
    // labels stay the same, but dropping the thumbnails below draws in any case, so the new span
    // is shown.
    this.#marks = listRulerMarks(this.#span, getSearchClock());
    this.#limitButtons();
    this.#fit();
    this.#showThumbnails(undefined); // those of another search lie on another scale
  }

  #limitButtons(): void {
    const limit = (selector: string, isReached: boolean) => {
      for (const button of this.#bar.querySelectorAll<HTMLButtonElement>(selector)) {
        button.disabled = isReached;
        button.classList.toggle('disabled', isReached);
      }
    };
    const length = lengthOf(this.#span);
    // A span that already ends on a later day cannot be moved further on.
    limit('#shiftRight', isOnLaterDay(this.#span.end, getSearchClock()));
    limit('#zoomIn1, #zoomIn2', !canShorten(length));
    limit('#zoomOut1, #zoomOut2', !canLengthen(length));
  }

  #showThumbnails(thumbnails: Thumbnails | undefined): void {
    this.#thumbnails = thumbnails;
    this.#draw();
  }

  #highlight(highlighted: number | undefined, interval = this.#thumbnails?.interval ?? 0): void {
    // Without thumbnails there is nothing to highlight. Otherwise their count is kept, and an
    // undefined index takes the highlight away.
    if (this.#thumbnails) this.#showThumbnails({ ...this.#thumbnails, interval, highlighted });
  }

  /** All places are parts of the width, so a new one changes no more than which labels have room. */
  #fit(): void {
    const { right, width } = this.#ruler.getBoundingClientRect();
    // The last value is the room to the right of the ruler: with the bar ending at 1000 and the
    // ruler at 960, 40 pixels.
    const marks = thinOut(this.#marks, width, this.#bar.getBoundingClientRect().right - right);
    const isSame = (mark: RulerMark, index: number) =>
      mark.label === this.#shownMarks[index]?.label && mark.share === this.#shownMarks[index]?.share;
    // The lengths are compared too, because a shorter list that matches the beginning of the old
    // one would pass as the same.
    if (marks.length === this.#shownMarks.length && marks.every(isSame)) return;
    this.#shownMarks = marks;
    this.#draw();
  }

  #draw(): void {
    const marks = this.#shownMarks;
    const { count = 0, interval = 0, highlighted } = this.#thumbnails ?? {};
    // The part of the width that one frame takes. In a search of one hour, 360 seconds give
    // 360,000 / 3,600,000 = 0.1, so the slice with index 3 starts at 30% and is 10% wide.
    const slice = (interval * 1000) / lengthOf(this.#span);
    // The style sheet gets the share at which the second mark lies, or the whole width when there
    // are fewer than two.
    this.#ruler.style.setProperty('--distance', `${marks[1]?.share ?? 1}`);
    render(
      html`
        ${marks.map(
          ({ share, label }) => html`
            <span class=${label ? 'timeSpan' : 'timeSpan bare'} style="left: ${toPercent(share)}"
            ><i class="timeSpanMark"></i>${label}</span>
          `,
        )}
        ${Array.from(
          { length: count },
          (_item, index) => html`
            <span
              class=${index === highlighted ? 'frameSpan selected' : 'frameSpan'}
              style="left: ${toPercent(slice * index)}; width: ${toPercent(slice)}"
            ><i class="thumbnailSpanMark"></i></span>
          `,
        )}
      `,
      this.#ruler,
    );
  }
}

const toPercent = (share: number) => `${share * 100}%`;
