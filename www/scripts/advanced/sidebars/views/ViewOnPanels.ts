import { Camera } from '../../../api-v2/video/Camera';
import type { View } from '../../../api-v2/video/View';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem } from '../../core/records';
import { mode } from '../../core/types';
import { isLost } from '../../items/digitalViews';
import { watchLive } from '../watchLive';
import { AppliedView } from './AppliedView';
import { viewKeyOf } from './viewKeyOf';

/** Puts views on the panels, and knows which one is there: none any more as soon as the user changes something. */
export class ViewOnPanels {
  #views: readonly View[] = [];
  #view: View | undefined;
  #applied: AppliedView | undefined;
  /** The name of a view that wasn't listed when somebody asked for it, or couldn't be shown in the mode of that moment. */
  #queued: string | undefined;
  #isAtWork = false;
  readonly #isLive = watchLive();

  /** @param onChange is called when another view is on the panels, or none */
  constructor(private readonly onChange: () => void) {
    subscribe('setView', (view) => this.#onSetView(view));
    subscribe('viewRemoved', () => this.#forget());
    subscribe('serversViewsLoaded', (_loaded, views) => {
      this.#views = views;
      this.#followName();
      this.#proceed();
    });
    for (const name of [
      'serverLoaded',
      'serverCamerasUpdated',
      'serverMapsLoaded',
      'serverAudioInputsLoaded',
    ] as const) {
      subscribe(name, () => this.#proceed());
    }
    subscribe('modeChange', (changed) => {
      if (changed === mode.live) this.#work(() => this.#applied?.renew());
      this.#proceed();
    });
    subscribe('serverLoggedOut', ({ server }) => {
      // Its panels are empty from now on, also while another mode hides them.
      if (this.#view?.items.some((item) => item.server === server.id)) publish('viewRemoved');
    });
    this.#followUser();
  }

  get view(): View | undefined {
    return this.#view;
  }

  apply(view: View): void {
    this.#queued = undefined;
    this.#work(() => {
      this.#applied = new AppliedView(view);
    });
    this.#set(view);
  }

  #onSetView(wanted: string | View | undefined): void {
    if (!wanted) publish('viewRemoved');
    else if (typeof wanted !== 'string') {
      if (wanted !== this.#view) this.#set(wanted); // the panels say it again whenever they are drawn
    } else {
      this.#queued = wanted;
      this.#proceed();
    }
  }

  /** Brings what has come of a view. In another mode, the panels and the sound aren't those of live video, and so it waits. */
  #proceed(): void {
    if (!this.#isLive()) return;
    const view = this.#views.find(({ name }) => name === this.#queued);
    if (view) this.apply(view);
    else this.#work(() => this.#applied?.proceed());
  }

  /** Addresses know a view by its name. */
  #followName(): void {
    const shown = this.#view;
    const listed = shown && this.#views.find((view) => viewKeyOf(view) === viewKeyOf(shown));
    if (listed && listed.name !== shown.name) this.#set(listed);
  }

  #set(view: View): void {
    this.#view = view;
    publish('viewSet', view);
    this.onChange();
  }

  #forget(): void {
    this.#view = undefined;
    if (!this.#isAtWork) this.#applied = undefined;
    this.onChange();
  }

  #followUser(): void {
    subscribe('panelAttachedItem', (panel, item, previous) => {
      if (!this.#isOurs(panel, item) && !isRenewed(item, previous)) this.#onUserChange();
    });
    subscribe('panelDetachedItem', (panel, item) => {
      // Panels that are drawn anew tell once more that they are empty.
      if (typeof panel === 'number' && item && !isLostView(item)) this.#onUserChange();
    });
    subscribe('attachAudioInput', (input) => {
      if (!this.#applied?.isOwnSound(input)) this.#onUserChange();
    });
    subscribe('detachAudioInput', () => this.#onUserChange());
    subscribe('panelLayoutChanged', () => {
      if (!this.#isAtWork && this.#isLive()) this.#queued = undefined;
    });
  }

  #onUserChange(): void {
    if (this.#isAtWork || !this.#isLive()) return;
    this.#queued = undefined;
    if (this.#view) publish('viewRemoved');
  }

  /** Panels that have a name belong to administration pages. */
  #isOurs = (panel: PanelIndex, item: PanelItem): boolean =>
    typeof panel !== 'number' || (this.#applied?.isExpected(panel, item) ?? false);

  /** Whatever the panels tell meanwhile is our doing. */
  #work(task: () => void): void {
    const wasAtWork = this.#isAtWork;
    this.#isAtWork = true;
    try {
      task();
    } finally {
      this.#isAtWork = wasAtWork;
    }
  }
}

const isLostView = (item: PanelItem): boolean => item instanceof Camera && isLost(item);

/** Whether a digital-PTZ view stands in for one that has ended with its session. */
const isRenewed = (item: PanelItem, previous?: PanelItem | null): boolean =>
  item instanceof Camera &&
  previous instanceof Camera &&
  isLost(previous) &&
  previous.sourceCamera === item.sourceCamera;
