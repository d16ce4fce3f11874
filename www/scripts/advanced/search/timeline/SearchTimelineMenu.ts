import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { _ } from '../../core/texts';
import { mode } from '../../core/types';
import { onClickBesideMenu } from '../../kit/menu/clicksBeside';
import type { MenuEntries, MenuEntry } from '../../kit/menu/entries';
import { type MenuRequest, offerMenu } from '../../kit/menu/offerMenu';
import { may } from '../../state/rights';
import { state } from '../../state/state';
import { isOnScale, shareOn, timeAt } from './span';

/** The menu of the ruler, the rows and the pointer: marks what is exported. */
export class SearchTimelineMenu {
  readonly #scale: HTMLElement;
  /** Where the pointer stands. */
  #position: Date | undefined;
  readonly #marks: { start: Date | null; end: Date | null } = { start: null, end: null };

  constructor({ node }: NodeConfig) {
    const bar = elementOf(node);
    const find = (selector: string) =>
      bar.querySelector<HTMLElement>(selector) ?? document.createElement('div');
    this.#scale = find('.timeline');
    this.#followMessages();
    offerMenu(find('#metaBar'), (request) => this.#build(request), {
      label: _('Timeline'),
      hidesOnLeave: true,
    });
    onClickBesideMenu(({ clientX, pageX }) => {
      const isSearch = state.modes.main === mode.search && state.searched;
      if (isSearch && isOnScale(shareOn(this.#scale, clientX))) publish('updateSliderPosition', pageX, false);
    });
  }

  #followMessages(): void {
    subscribe('searchTimeUpdated', (time) => {
      this.#position = time;
    });
    subscribe('videoExportStartTimeSet', (time) => {
      this.#marks.start = time;
    });
    subscribe('videoExportEndTimeSet', (time) => {
      this.#marks.end = time;
    });
  }

  /** The names beside the rows have no time. */
  #build({ target, x }: MenuRequest): MenuEntries | undefined {
    if (target.closest('.inputNames')) return undefined;
    const { start, end } = this.#marks;
    const isAllowed = state.searched && may('export', state.searched.server);
    const findTime = () => this.#findTime(target, x); // the pointer may go on, and another search may come
    const time = findTime();
    const entry = (text: string, isPossible: boolean, onChoose: () => void): MenuEntry => ({
      text,
      disabled: !isAllowed || !isPossible,
      onChoose,
    });
    return [
      entry(_('Mark Export Start'), time !== null && (!end || time <= end), () =>
        publish('setVideoExportStartTime', findTime()),
      ),
      entry(_('Mark Export End'), time !== null && (!start || time >= start), () =>
        publish('setVideoExportEndTime', findTime()),
      ),
      entry(_('Export and Download Video'), start !== null && end !== null, () =>
        publish('showVideoExportDialog'),
      ),
      entry(_('Clear Export Markers'), start !== null || end !== null, () => {
        publish('setVideoExportStartTime', null);
        publish('setVideoExportEndTime', null);
      }),
    ];
  }

  #findTime(target: Element, x: number): Date | null {
    const { searched } = state;
    if (!searched) return null;
    if (this.#position && target.closest('[role=slider]')) return this.#position;
    const share = shareOn(this.#scale, x);
    return isOnScale(share) ? timeAt(searched, share) : null;
  }
}
