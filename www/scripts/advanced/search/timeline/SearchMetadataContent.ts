/*
 * Shows one row for each input of a search: a button with its name, and a line on a canvas with
 * its recordings. Bus messages about the search, its selection and its kind decide which of names,
 * recordings, thumbnail marks and pointer are drawn again. Names and lines are both made from the
 * same list, which keeps them level with each other. A click on a name changes nothing here: it
 * publishes the new selection, and the names are drawn when the update comes back.
 */
import { handOf } from '@brinmoor/presses';
import { html, render } from 'lit-html';
import { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { clearTextSelection, elementOf, type NodeConfig } from '../../core/elements';
import { _ } from '../../core/texts';
import { mode, searchMode } from '../../core/types';
import { followNames } from '../../items/followNames';
import { DynamicToolTips } from '../../kit/DynamicToolTips';
import { glyph } from '../../kit/glyph';
import { showAlert } from '../../kit/modal/showAlert';
import { getSearched } from '../../state/searched';
import { state } from '../../state/state';
import { listSelected } from '../selected';
import type { Input } from '../sourceOf';
import { stretchesOf } from '../stretches';
import { chooseInputs, type Pressed } from './chooseInputs';
import { RecordedRows } from './RecordedRows';
import { SearchPosition } from './SearchPosition';
import { shareAt } from './span';

/** The rows of a search: one for each input, with all that was recorded of it. */
export class SearchMetadataContent {
  readonly #bar: HTMLElement;
  readonly #names: HTMLElement;
  readonly #thumbnails: HTMLElement;
  readonly #recorded: RecordedRows;
  readonly #position: SearchPosition;

  constructor({ node }: NodeConfig) {
    const bar = elementOf(node);
    const find = <Kind extends HTMLElement = HTMLElement>(selector: string) =>
      bar.querySelector<Kind>(selector) ?? (document.createElement('div') as HTMLElement as Kind);
    // Has to come before the lookups below, which find the elements that it makes.
    render(
      html`
        <div class="inputNames" role="group" aria-label=${_('Inputs')}></div>
        <div class="recorded">
          <canvas id="metadataContent" role="img" aria-label=${_('Recordings')}></canvas>
          <div class="thumbnailMarks"></div>
        </div>
      `,
      find('#Scroll'),
    );
    this.#bar = find('#metaBar');
    this.#names = find('.inputNames');
    new DynamicToolTips({ rootNode: this.#names, selector: '.inputName' });
    this.#thumbnails = find('.thumbnailMarks');
    this.#recorded = new RecordedRows(find<HTMLCanvasElement>('#metadataContent'));
    this.#position = new SearchPosition({
      slider: find('#TimelineSlider'),
      ruler: find('.timeline'),
      rows: find('.recorded'),
    });
    this.#followMessages();
  }

  #followMessages(): void {
    // The alert is kept to the search mode, so a search that arrives while the user is elsewhere
    // draws its rows without interrupting.
    subscribe('searchInputsSet', () => {
      this.#show();
      const { searched, modes } = state;
      if (searched && stretchesOf(searched.metadata).isEmpty && modes.main === mode.search) tellEmpty();
    });
    // The same search may be asked for again, and then more has been recorded.
    subscribe('searchMetadataRetrieved', () => this.#drawRows());
    // A selection changes no recording, so the canvas is left alone.
    subscribe('searchInputsSelectionsUpdated', () => this.#drawNames());
    followNames(() => this.#drawNames());
    // The names need drawing too: for thumbnails each camera of the search counts as seen,
    // whatever is selected.
    subscribe('searchModeUpdated', (changed) => {
      this.#bar.classList.toggle('thumbnails', changed === searchMode.thumbnail);
      this.#show();
    });
    subscribe('thumbnailSearchDestroyed', () => this.#markThumbnails([]));
    subscribe('thumbnailMarkOnMetadataContent', (frames) => {
      // Frames that arrive after the user has gone back to the timeline clear the marks instead of
      // adding some.
      const isShown = state.modes.search === searchMode.thumbnail;
      this.#markThumbnails(isShown ? frames.map(({ frameTimestamp }) => frameTimestamp) : []);
    });
  }

  #show(): void {
    this.#markThumbnails([]); // those of another search lie on another scale
    this.#drawNames();
    this.#drawRows();
    this.#position.draw();
  }

  /**
   * Without a search there are no rows, and start and end are both 0, which leaves the canvas
   * blank. An input that the reply does not cover still gets its line, in the plain colour of a
   * row.
   */
  #drawRows(): void {
    const searched = getSearched();
    const stretches = searched && stretchesOf(searched.metadata);
    this.#recorded.show({
      rows: listRows().map((input) => stretches?.of(input)),
      start: searched ? searched.start.getTime() : 0,
      end: searched ? searched.end.getTime() : 0,
    });
  }

  /**
   * Pressed means seen or heard, not merely selected: while one camera fills the room, only its
   * button among the cameras is pressed.
   */
  #drawNames(): void {
    const selected = listSelected();
    render(
      listRows().map(
        (input) => html`
          <button
            type="button"
            aria-pressed=${selected.includes(input) ? 'true' : 'false'}
            @click=${(click: PointerEvent) => choose(input, click)}
          >${glyph(input instanceof Camera ? 'videocam' : 'speaker_on')}<span class="inputName">${input.name}</span></button>
        `,
      ),
      this.#names,
    );
  }

  /** @param times when they were recorded, in seconds since 1970 */
  #markThumbnails(times: readonly number[]): void {
    // Frames tell seconds and dates want milliseconds, hence the factor 1000. A share of 0.25
    // becomes 25%, which stays right when the width changes.
    const { searched } = state;
    const marks = times.map((time) => {
      const left = `${searched ? 100 * shareAt(searched, new Date(time * 1000)) : 0}%`;
      return html`<span class="frameSpan" style="left: ${left}"><i class="thumbnailSpanMark"></i></span>`;
    });
    render(marks, this.#thumbnails);
  }
}

/** What each row is of, from above. */
function listRows(): Input[] {
  // Cameras first, then audio inputs.
  const { cameras = [], audioInputs = [] } = getSearched() ?? {};
  return [...cameras, ...audioInputs];
}

/**
 * A mouse alone chooses one camera in place of all others: fingers and screen readers have no key to hold, and so add or take away.
 */
function choose(input: Input, click: PointerEvent): void {
  clearTextSelection();
  const isByMouse = handOf(click) === 'mouse';
  if (isByMouse && click.detail > 1) return; // a double click wants one change
  const { cameras = [], audioInputs = [] } = getSearched() ?? {};
  // Cameras that an enlarged panel covers are still selected, and a microphone changes nothing about that.
  const selected = input instanceof Camera ? listSelected() : [...state.selected];
  // Compares the objects themselves, so both lists must hold the very inputs of the current
  // search.
  const isSelected = (one: Input) => selected.includes(one);
  const pressed: Pressed =
    input instanceof Camera
      ? { kind: 'cameras', place: cameras.indexOf(input) }
      : { kind: 'audio', place: audioInputs.indexOf(input) };
  // Ctrl, or Command on a Mac, lets a mouse add or take away as well.
  const isAdded = click.ctrlKey || click.metaKey || !isByMouse;
  // One flag for each input, in the order of the search. With three cameras of which the last two
  // are seen, this is false, true, true, and a press on the first has place 0.
  const before = { cameras: cameras.map(isSelected), audio: audioInputs.map(isSelected) };
  const chosen = chooseInputs(before, pressed, isAdded);
  // Nothing is published when the press leads to no new choice.
  if (chosen) publish('updateSearchInputsSelections', [...chosen.cameras], [...chosen.audio]);
}

function tellEmpty(): void {
  const texts = [
    _('The Search did not return any metadata results. '),
    _('Please modify your search and try again.'),
  ];
  showAlert(texts.join('\n'));
  if (state.modes.search !== searchMode.thumbnail) return; // the panels say themselves that they have no video
  // With a layout of nine panels, the texts of panels 0 to 8 are emptied.
  const { length } = state.currentPanelItems.layout;
  publish('destroyThumbnailSearch', length);
  for (let panel = 0; panel < length; panel++) publish('setTextOsd', panel, '');
}
