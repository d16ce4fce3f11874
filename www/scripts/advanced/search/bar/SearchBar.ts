/*
 * Wires up the search strip from markup that is already in its node: it hands the buttons and
 * displays to their own classes, makes the upper edge draggable, and follows the modes. Two things
 * go on for as long as it exists: the bus tells it when to show or hide, and a ResizeObserver has
 * it publish its size.
 */
import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { _ } from '../../core/texts';
import { mode, searchMode } from '../../core/types';
import { makeResizable } from '../../kit/pointer/makeResizable';
import { state } from '../../state/state';
import { SearchControlBar } from './SearchControlBar';
import { SearchPlayStateDisplay } from './SearchPlayStateDisplay';
import { SearchTimestamp } from './SearchTimestamp';
import { ThumbnailPanels } from './ThumbnailPanels';

/** Pixels. */
const MIN_HEIGHT = 200;
const MAX_HEIGHT = 400;

/** What belongs to playing alone. A search of thumbnails doesn't play. */
const PLAYING = '#imgButtons, #PlayStat, #timestamp, #quickExportButton';

/** The strip below the panels that is there in search mode. The rows take what its upper edge gives or takes. */
export class SearchBar {
  readonly #bar: HTMLElement;

  constructor({ node }: NodeConfig) {
    const bar = elementOf(node);
    this.#bar = bar;
    const find = (id: string) => bar.querySelector<HTMLElement>(`#${id}`) ?? '';
    new SearchControlBar({
      pause: find('CtrlBtn3'),
      reverse: find('CtrlBtn2'),
      reverseFast: find('CtrlBtn1'),
      reverseStep: find('CtrlBtn0'),
      forward: find('CtrlBtn4'),
      forwardFast: find('CtrlBtn5'),
      forwardStep: find('CtrlBtn6'),
    });
    new SearchPlayStateDisplay({ node: find('PlayStat') });
    new SearchTimestamp({ node: find('timestamp') });
    new ThumbnailPanels(bar.querySelector('#Scroll'));
    makeResizable(bar, {
      edges: { top: { label: _('Height of the search bar'), limits: () => [MIN_HEIGHT, MAX_HEIGHT] } },
      outline: 'searchBarResizeHelper',
    });
    subscribe('modeChange', () => this.#show());
    subscribe('searchModeChange', () => this.#show());
    // The subscriptions report only later changes, so the present mode is applied here. It comes
    // before the first measurement, which would find no height in a bar that isn't displayed.
    this.#show();
    this.#tellSize();
    // Besides the user, a narrow window changes the height too.
    new ResizeObserver(() => this.#tellSize()).observe(bar);
  }

  #show(): void {
    // Both modes come from `state`, not from the event, so `state` must be up to date before these
    // subscribers run.
    const { main, search } = state.modes;
    this.#bar.classList.toggle('hide', main !== mode.search);
    for (const element of this.#bar.querySelectorAll(PLAYING)) {
      element.classList.toggle('hide', search === searchMode.thumbnail);
    }
  }

  #tellSize(): void {
    const { offsetHeight: height, offsetWidth: width } = this.#bar;
    // A bar without height is not reported, so listeners keep the last real size while it is
    // hidden.
    if (height > 0) publish('searchBarResized', { height, width });
  }
}
