import { formatString } from '@brinmoor/localization/formatString';
import { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem } from '../../core/records';
import { _ } from '../../core/texts';
import { playState } from '../../core/types';
import { fetchPresets, presetsOf } from '../../items/presets';
import { loadLate } from '../../kit/loadLate';
import { offerMenu } from '../../kit/menu/offerMenu';
import { may } from '../../state/rights';
import { state } from '../../state/state';

/** The context menu of the panels. What it offers is put together, and loaded, when it is asked for. */
export class PanelMenu {
  readonly #panels: readonly HTMLElement[];
  /** Lie over the panels that an entry means. */
  readonly #layers: HTMLElement[] = [];
  readonly #zoomedMaps = new Set<PanelIndex>();
  #time: Date | null = null;
  /** From one thumbnail to the next, in seconds. */
  #interval = 0;

  /** @param config the selector of the panels' elements, which are there already, in their order */
  constructor({ selector }: { selector: string }) {
    this.#panels = [...document.querySelectorAll<HTMLElement>(selector)];
    const closers = this.#panels.map((element, panel) =>
      offerMenu(element, () => this.#build(panel), {
        label: formatString(_('Panel {0}'), [panel + 1]),
        hidesOnLeave: true,
        onHidden: () => this.#highlight([]),
      }),
    );
    const close = (panel: PanelIndex) => closers[Number(panel)]?.();
    subscribe('panelAttachedItem', (panel, item) => {
      close(panel);
      if (item instanceof Camera && !presetsOf(item)?.length) learnPresets(item);
    });
    subscribe('panelDigitalPtzCreated', (_panel, view) => learnPresets(view)); // it had none before
    subscribe('panelDetachedItem', (panel, item) => {
      if (item) close(panel);
      this.#zoomedMaps.delete(panel);
    });
    subscribe('mapDigitalPtzCreated', (panel) => this.#zoomedMaps.add(panel));
    subscribe('mapDigitalPtzDestroyed', (panel) => this.#zoomedMaps.delete(panel));
    subscribe('searchTimeUpdated', (time) => {
      this.#time = time;
    });
    subscribe('thumbnailSearchCreated', (_search, _start, _end, interval) => {
      this.#interval = interval;
    });
  }

  async #build(panel: number) {
    publish('selectedPanel', panel); // the next tool means it as well
    publish('changePlayState', playState.pause);
    const loaded = await loadLate(() => import('./menuOf'));
    learnPresets(state.currentPanelItems.items[panel]); // for the next time: the system may have others by now
    const heard = {
      isMapZoomed: this.#zoomedMaps.has(panel),
      marks: { interval: this.#interval, readTime: () => this.#time },
    };
    return loaded?.menuOf(panel, heard, (panels) => this.#highlight(panels));
  }

  #highlight(panels: readonly number[]): void {
    for (const layer of this.#layers.splice(0)) layer.remove();
    for (const panel of panels) {
      const layer = document.createElement('div');
      layer.className = 'panelOverlay';
      this.#panels[panel]?.append(layer);
      this.#layers.push(layer);
    }
  }
}

function learnPresets(item: PanelItem | -1 | undefined): void {
  if (item instanceof Camera && item.ptz && may('steer', item)) void fetchPresets(item);
}
