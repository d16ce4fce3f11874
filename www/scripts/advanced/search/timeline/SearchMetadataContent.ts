import { html, render } from 'lit-html';
import { AudioDevice } from '../../../api-v2/video/AudioDevice';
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
import { type Input, isSame } from '../sourceOf';
import { stretchesOf } from '../stretches';
import { chooseInputs, type Pressed } from './chooseInputs';
import { RecordedRows } from './RecordedRows';
import { type Found, SearchPosition } from './SearchPosition';
import { shareAt } from './span';

/** The rows of a search: one for each input, with all that was recorded of it. */
export class SearchMetadataContent {
  readonly #bar: HTMLElement;
  readonly #names: HTMLElement;
  readonly #thumbnails: HTMLElement;
  readonly #recorded: RecordedRows;
  readonly #position: SearchPosition;
  #found: Found | undefined;
  /** What each row is of, from above. */
  #rows: readonly Input[] = [];
  /** When the thumbnails that the panels show were recorded, by the search's clock, in seconds since 1970. */
  #thumbnailTimes: readonly number[] = [];

  constructor({ node }: NodeConfig) {
    const bar = elementOf(node);
    const find = <Kind extends HTMLElement = HTMLElement>(selector: string) =>
      bar.querySelector<Kind>(selector) ?? (document.createElement('div') as HTMLElement as Kind);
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
    subscribe('searchMetadataRetrieved', (metadata, start, end) => {
      this.#show({ metadata, start, end });
      // Where the web service has not answered, there is no system either, and the user knows of it already.
      const isAnswer = metadata.server !== null;
      if (isAnswer && stretchesOf(metadata).isEmpty && state.modes.main === mode.search) tellEmpty();
    });
    subscribe('serverLoggedOut', ({ server, loaded }) => {
      if (!loaded && server.id === this.#found?.metadata.server?.id) this.#show(undefined);
    });
    subscribe('searchInputsSelectionsUpdated', () => {
      const before = this.#rows;
      this.#rows = this.#listRows();
      if (this.#rows.some((input, index) => input !== before[index])) this.#drawRows();
      this.#drawNames();
    });
    followNames(() => this.#drawNames());
    subscribe('searchModeUpdated', (changed) => {
      this.#bar.classList.toggle('thumbnails', changed === searchMode.thumbnail);
      if (changed === searchMode.timeline) this.#markThumbnails([]);
    });
    subscribe('thumbnailSearchDestroyed', () => this.#markThumbnails([]));
    subscribe('thumbnailMarkOnMetadataContent', (frames) => {
      const isShown = state.modes.search === searchMode.thumbnail;
      this.#markThumbnails(isShown ? frames.map(({ frameTimestamp }) => frameTimestamp) : []);
    });
  }

  #show(found: Found | undefined): void {
    this.#found = found;
    this.#rows = this.#listRows();
    this.#drawThumbnails(); // they may have been found before the rows
    this.#drawNames();
    this.#drawRows();
    this.#position.show(found);
  }

  /** In the order of what is searched now, which may be more or less: the web service answers in that of their numbers. */
  #listRows(): Input[] {
    if (!this.#found) return [];
    const { cameras, audioInputs } = this.#found.metadata;
    const { cameras: searched } = getSearched();
    const placeOf = (camera: Camera) => searched.items.findIndex((one) => isSame(one, camera));
    return [
      ...cameras
        .flatMap(({ instance }) => instance ?? [])
        .sort((one, other) => placeOf(one) - placeOf(other)),
      ...audioInputs.flatMap(({ instance }) => instance ?? []),
    ];
  }

  #drawRows(): void {
    const { searchClock } = state;
    const found = this.#found;
    const stretches = found && stretchesOf(found.metadata);
    this.#recorded.show({
      rows: this.#rows.map((input) => stretches?.of(input)),
      start: found ? searchClock.instantOf(found.start).getTime() : 0,
      end: found ? searchClock.instantOf(found.end).getTime() : 0,
    });
  }

  #drawNames(): void {
    render(
      this.#rows.map((input) => {
        const name = input instanceof Camera ? input.sourceCamera.name : input.name;
        return html`
          <button
            type="button"
            aria-pressed=${this.#isSelected(input) ? 'true' : 'false'}
            @click=${(click: PointerEvent) => this.#choose(input, click)}
          >${glyph(input instanceof Camera ? 'videocam' : 'speaker_on')}<span class="inputName">${name}</span></button>
        `;
      }),
      this.#names,
    );
  }

  #isSelected(input: Input): boolean {
    const { kind, place } = findPressed(input);
    return getSearched()[kind].areSelected[place] === true;
  }

  /** A finger has no key to hold, and so adds or takes away. */
  #choose(input: Input, { ctrlKey, metaKey, pointerType }: PointerEvent): void {
    clearTextSelection();
    const { cameras, audio } = getSearched();
    const selected = { cameras: cameras.areSelected, audio: audio.areSelected };
    const isAdded = ctrlKey || metaKey || pointerType === 'touch';
    const chosen = chooseInputs(selected, findPressed(input), isAdded);
    if (chosen) publish('updateSearchInputsSelections', [...chosen.cameras], [...chosen.audio]);
  }

  #markThumbnails(times: readonly number[]): void {
    this.#thumbnailTimes = times;
    this.#drawThumbnails();
  }

  #drawThumbnails(): void {
    const found = this.#found;
    const marks = found
      ? this.#thumbnailTimes.map((time) => {
          const left = `${100 * shareAt(found, new Date(time * 1000))}%`;
          return html`<span class="frameSpan" style="left: ${left}"><i class="thumbnailSpanMark"></i></span>`;
        })
      : [];
    render(marks, this.#thumbnails);
  }
}

function findPressed(input: Input): Pressed {
  const kind = input instanceof AudioDevice ? 'audio' : 'cameras';
  const items: readonly Input[] = getSearched()[kind].items;
  return { kind, place: items.findIndex((one) => isSame(one, input)) };
}

function tellEmpty(): void {
  const texts = [
    _('The Search did not return any metadata results. '),
    _('Please modify your search and try again.'),
  ];
  showAlert(texts.join('\n'));
  if (state.modes.search !== searchMode.thumbnail) return; // the panels say themselves that they have no video
  const { length } = state.currentPanelItems.layout;
  publish('destroyThumbnailSearch', length);
  for (let panel = 0; panel < length; panel++) publish('setTextOsd', panel, '');
}
