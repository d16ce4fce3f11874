import { publish } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import type { PanelItem } from '../core/records';
import { N_ } from '../core/texts';
import { loadPersistently, loadQuietly } from '../kit/loadLate';
import type { Rectangle } from './letterbox';
import type { ShownItem, ShownItemConfig } from './ShownItem';

type ItemClass<Item extends PanelItem> = new (config: ShownItemConfig<Item>) => ShownItem;
type LateClass<Item extends PanelItem> = ItemClass<Item> & {
  /** Loads the code before the first object wants it. */
  preload(): Promise<void>;
};

/** Stands in a panel for something whose code is still being loaded, and hands on what it is told. */
export class LateItem implements ShownItem {
  readonly #item: PanelItem;
  readonly #panel: PanelIndex;
  #shown: ShownItem | undefined;
  #place: Parameters<ShownItem['setPosition']> = [0, 0, 0, 0];
  #isStopped = false;
  #isHidden = false;
  #isGone = false;
  #hasFailed = false;

  protected constructor({ item, index }: ShownItemConfig) {
    this.#item = item;
    this.#panel = index;
  }

  /** Makes a class whose code is loaded with the first object of it. Any later one is there at once. */
  static from<Item extends PanelItem>(load: () => Promise<ItemClass<Item>>): LateClass<Item> {
    let loaded: ItemClass<Item> | undefined;
    return class extends LateItem {
      static async preload(): Promise<void> {
        loaded ??= await loadQuietly(load);
      }

      constructor(config: ShownItemConfig<Item>) {
        super(config);
        if (loaded) {
          this.#shown = new loaded(config);
          return;
        }
        const isWanted = () => !this.#isGone;
        void loadPersistently(load, isWanted, () => this.#onFailure()).then((Class) => {
          loaded ??= Class;
          if (Class && isWanted()) this.#take(new Class(config));
        });
      }
    };
  }

  #take(shown: ShownItem): void {
    this.#shown = shown;
    if (this.#isStopped) shown.stop?.();
    if (this.#isHidden) shown.rest?.(true);
    shown.setPosition(...this.#place);
  }

  #onFailure(): void {
    this.#hasFailed = true;
    publish('setTextOsd', this.#panel, N_('Connection Error'), 'middle-center');
  }

  /** A map is another object after each log-in. */
  item(): PanelItem {
    return this.#shown?.item() ?? this.#item;
  }

  setPosition(...place: Parameters<ShownItem['setPosition']>): void {
    this.#place = place;
    this.#shown?.setPosition(...place);
  }

  uninitialize(): void {
    this.#isGone = true;
    this.#shown?.uninitialize();
  }

  stop(): void {
    this.#isStopped = true;
    this.#shown?.stop?.();
  }

  resume(): void {
    this.#isStopped = false;
    this.#shown?.resume?.();
  }

  rest(isHidden: boolean): void {
    this.#isHidden = isHidden;
    this.#shown?.rest?.(isHidden);
  }

  showNothing(): void {
    this.#shown?.showNothing?.();
  }

  /** Whoever asks for the item once more while it is missing has it tried at once. */
  isOutdated(): boolean {
    return this.#shown ? (this.#shown.isOutdated?.() ?? false) : this.#hasFailed;
  }

  picture(): Rectangle | undefined {
    return this.#shown?.picture?.();
  }

  itemAt(element: Element): PanelItem | 'trigger' | undefined {
    return this.#shown?.itemAt?.(element);
  }
}
