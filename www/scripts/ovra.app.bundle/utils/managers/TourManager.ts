import type * as KZWEB2 from '../../../api-v2';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { appFlux } from '../../libs/appFlux';
import { everySecond } from '../../libs/everySecond';
import { followStores } from '../../libs/followStores';
import { OWN_LIVE, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { getViewData } from '../../stores/aggregators/View';
import TourStore, { findStep } from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import { isChoosing, isInUse } from '../isInUse';
import { tourSuspension } from './suspensions';

const { live, videoPush } = PanelGroupTypes;

/** What the panels of a group show of its tour. */
type ShownStep = {
  choice: number | undefined;
  /** Which step of the tour it is, wherever that stands by now. */
  number: number | undefined;
  /** The view of the step, if some recorder has it, or until the next one what the user has saved meanwhile. */
  view: KZWEB2.View | 'saved' | undefined;
};

/**
 * Plays the tour of the live or the video-push page, whichever was shown last; so it goes on while another page is shown.
 * `TourStore` says what is to be seen, and hears of every second that passes.
 */
export class TourManager {
  #groupId: string = live;
  /**
   * By panel group, while that has a tour. Who comes back to a paused one finds the panels as they left them, whatever others
   * have pushed to this device, or an event has shown meanwhile.
   */
  readonly #shown = new Map<string, ShownStep | undefined>();
  /** There exactly while the tour plays. */
  #stopTicking: (() => void) | undefined;
  /** Whether an event has just given back the live page. Its tour comes back as it was, and isn't shown anew. */
  #isReturning = false;

  readonly #unsubscribes = [
    appFlux.listenTo(EventMonitoringActions.setRestoreAction, () => this.#setAside()),
    appFlux.listenTo(EventMonitoringActions.restoreLive, () => this.#bringBack()),
    appFlux.listenTo(PanelActions.setClientView, ({ id }) => {
      const shown = this.#shown.get(id);
      if (shown) this.#shown.set(id, { ...shown, view: 'saved' });
    }),
    followStores(() => this.#follow()),
    followStores(() => {
      // Also while no view is missing. A step may have been given another one.
      ViewStore.getState();
      TourStore.getState();
      this.#showLateView();
    }),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    this.#pause();
    tourSuspension.release('choice');
  }

  #setAside(): void {
    if (!this.#shown.has(OWN_LIVE)) this.#shown.set(OWN_LIVE, this.#shown.get(live));
  }

  #bringBack(): void {
    if (!this.#shown.has(OWN_LIVE)) return;
    this.#shown.set(live, this.#shown.get(OWN_LIVE));
    this.#shown.delete(OWN_LIVE);
    this.#isReturning = this.#groupId === live;
  }

  #follow(): void {
    const isReturning = this.#isReturning;
    this.#isReturning = false;
    this.#followPage();
    const groupId = this.#groupId;
    if (isChoosing(groupId)) tourSuspension.suspend('choice');
    else tourSuspension.release('choice');
    for (const id of this.#shown.keys()) if (!TourStore.getActiveTourId(id)) this.#shown.delete(id);
    if (!TourStore.getActiveTourItem(groupId)) {
      this.#pause();
      return;
    }
    const isPlaying = TourStore.getActiveTourPlayState(groupId);
    const isResumed = isPlaying && !this.#stopTicking && !isReturning && !isInUse(groupId);
    if (isResumed || !this.#isShown()) {
      this.#pause();
      this.#shown.delete(groupId);
      this.#show(TourStore.getActiveTourDisplayIndex(groupId));
    }
    if (!isPlaying) this.#pause();
    else this.#stopTicking ??= everySecond(() => this.#tick());
  }

  /** A tour that plays is resumed with its page. */
  #followPage(): void {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === this.#groupId || !(pageId === live || pageId === videoPush)) return;
    this.#groupId = pageId;
    this.#pause();
  }

  #isShown(): boolean {
    const groupId = this.#groupId;
    const shown = this.#shown.get(groupId);
    return (
      shown !== undefined &&
      shown.choice === TourStore.getActiveTourChoice(groupId) &&
      // A new log-in begins the tour anew, which can wait.
      (shown.number === TourStore.getActiveTourItem(groupId)?.index || isInUse(groupId))
    );
  }

  #pause(): void {
    this.#stopTicking?.();
    this.#stopTicking = undefined;
  }

  #tick(): void {
    const id = this.#groupId;
    const progress = TourStore.getActiveTourProgress(id) + 1;
    TourActions.updateTourProgress({ id, progress });
    if (progress > TourStore.getActiveTourDwell(id) && !isInUse(id)) {
      this.#show(TourStore.getActiveTourDisplayIndex(id) + 1);
    }
  }

  /** Shows a step, or the next one whose view some recorder has. If none has any, the panels stay as they are. */
  #show(wanted: number): void {
    const groupId = this.#groupId;
    const { items = [] } = TourStore.getActiveTour(groupId) ?? {};
    const index = findStep(groupId, wanted);
    TourActions.updateTourProgress({ id: groupId, progress: 0 });
    TourActions.setTourDisplayIndex({ panelGroupId: groupId, index });
    const before = this.#shown.get(groupId)?.view;
    const choice = TourStore.getActiveTourChoice(groupId);
    this.#shown.set(groupId, { choice, number: items[index]?.index, view: undefined });
    this.#showView(before);
  }

  /** After a start the recorders answer one by one. Nobody waits for the next round to see the view of a later one. */
  #showLateView(): void {
    const shown = this.#shown.get(this.#groupId);
    if (shown && !shown.view && !isInUse(this.#groupId)) this.#showView();
  }

  /** @param before a view that follows itself stays as it is, with the user's zoom */
  #showView(before?: ShownStep['view']): void {
    const groupId = this.#groupId;
    const item = TourStore.getActiveTourItem(groupId);
    const view = item && TourStore.getStepView(groupId, item.view);
    const shown = this.#shown.get(groupId);
    if (shown) this.#shown.set(groupId, { ...shown, view });
    if (view && view !== before) PanelActions.setView({ ...getViewData(groupId, view), isStep: true });
  }
}
