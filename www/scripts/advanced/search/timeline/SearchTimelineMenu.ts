import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { _ } from '../../core/texts';
import { mode } from '../../core/types';
import { exportEntries } from '../../items/exportEntries';
import { onClickBesideMenu } from '../../kit/menu/clicksBeside';
import type { MenuEntries } from '../../kit/menu/entries';
import { type MenuRequest, offerMenu } from '../../kit/menu/offerMenu';
import { may } from '../../state/rights';
import { state } from '../../state/state';
import { isOnScale, shareOn, timeAt } from './span';

/** The menu of the ruler, the rows and the pointer: marks what is exported. */
export class SearchTimelineMenu {
  readonly #scale: HTMLElement;
  /** Where the pointer stands. */
  #position: Date | undefined;

  constructor({ node }: NodeConfig) {
    const bar = elementOf(node);
    const find = (selector: string) =>
      bar.querySelector<HTMLElement>(selector) ?? document.createElement('div');
    this.#scale = find('.timeline');
    subscribe('searchTimeUpdated', (time) => {
      this.#position = time;
    });
    const timeline = find('#metaBar');
    offerMenu(timeline, (request) => this.#build(request), {
      label: _('Timeline'),
      hidesOnLeave: true,
    });
    onClickBesideMenu(({ clientX, clientY, pageX }) => {
      const isSearch = state.modes.main === mode.search && state.searched;
      // Whoever closes the menu of a panel by a click on the pictures stays at their moment.
      const isMeant = document.elementsFromPoint(clientX, clientY).includes(timeline);
      if (isSearch && isMeant && isOnScale(shareOn(this.#scale, clientX)))
        publish('updateSliderPosition', pageX, false);
    });
  }

  /** The names beside the rows have no time. */
  #build({ target, x }: MenuRequest): MenuEntries | undefined {
    if (target.closest('.inputNames')) return undefined;
    return exportEntries({
      marks: state.exportMarks,
      isAllowed: state.searched !== undefined && may('export', state.searched.server),
      readTime: () => this.#findTime(target, x), // another search may come
      texts: { start: _('Mark Export Start'), end: _('Mark Export End') },
    });
  }

  #findTime(target: Element, x: number): Date | null {
    const { searched } = state;
    if (!searched) return null;
    if (this.#position && target.closest('[role=slider]')) return this.#position;
    const share = shareOn(this.#scale, x);
    return isOnScale(share) ? timeAt(searched, share) : null;
  }
}
