import type * as KZWEB2 from '../../../api-v2';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { appFlux } from '../../libs/appFlux';
import { everySecond } from '../../libs/everySecond';
import { followStores } from '../../libs/followStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { getViewData } from '../../stores/aggregators/View';
import TourStore, { findStep } from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import type { ViewData } from '../../types/ViewData';
import { isChoosing, isInUse } from '../isInUse';
import { tourSuspension } from './suspensions';

const { live, videoPush } = PanelGroupTypes;

/** A step of a tour, as somebody has asked for it. */
type Step = { groupId: string; choice: number | undefined; index: number };

/** What the panels show: the view of a step, or until the next one what the user has saved meanwhile. */
type ShownView = KZWEB2.View | 'saved';

/**
 * Plays the tour of the live or the video-push page, whichever was shown last; so it goes on while another page is shown.
 * `TourStore` says what is to be seen, and hears of every second that passes.
 */
export class TourManager {
  #groupId: string = live;
  /** What the panels show, while there is a tour. */
  #shown: Step | undefined;
  #view: ShownView | undefined;
  /** There exactly while the tour plays. */
  #stopTicking: (() => void) | undefined;
  /** What the user's own live tour showed when an event took the page. It comes back as it was, so it isn't shown anew. */
  #ownLive: { shown?: Step; view?: ShownView } | undefined;
  #isReturning = false;

  readonly #unsubscribes = [
    appFlux.listenTo(EventMonitoringActions.setRestoreAction, () => this.#setAside()),
    appFlux.listenTo(EventMonitoringActions.restoreLive, () => this.#bringBack()),
    appFlux.listenTo(PanelActions.setClientView, ({ id }) => {
      if (id === this.#groupId) this.#view = 'saved';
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
    if (this.#groupId !== live) return;
    this.#ownLive ??= { shown: this.#shown, view: this.#view };
  }

  #bringBack(): void {
    const own = this.#ownLive;
    this.#ownLive = undefined;
    if (!own || this.#groupId !== live) return;
    this.#shown = own.shown;
    this.#view = own.view;
    this.#isReturning = true;
  }

  #follow(): void {
    const isReturning = this.#isReturning;
    this.#isReturning = false;
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === live || pageId === videoPush) this.#groupId = pageId;
    const groupId = this.#groupId;
    if (isChoosing(groupId)) tourSuspension.suspend('choice');
    else tourSuspension.release('choice');
    if (!TourStore.getActiveTourItem(groupId)) {
      if (!TourStore.getActiveTourId(groupId)) this.#shown = undefined;
      this.#pause();
      return;
    }
    const isPlaying = TourStore.getActiveTourPlayState(groupId);
    const isResumed = isPlaying && !this.#stopTicking && !isReturning && !isInUse(groupId);
    if (isResumed || !this.#isShown()) {
      this.#pause();
      this.#view = undefined;
      this.#show(TourStore.getActiveTourDisplayIndex(groupId));
    }
    if (!isPlaying) this.#pause();
    else this.#stopTicking ??= everySecond(() => this.#tick());
  }

  #isShown(): boolean {
    const groupId = this.#groupId;
    return (
      this.#shown?.groupId === groupId &&
      this.#shown.choice === TourStore.getActiveTourChoice(groupId) &&
      // A new log-in begins the tour anew, which can wait.
      (this.#shown.index === TourStore.getActiveTourDisplayIndex(groupId) || isInUse(groupId))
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
    const index = findStep(TourStore.getActiveTour(groupId)?.items ?? [], wanted);
    this.#shown = { groupId, choice: TourStore.getActiveTourChoice(groupId), index };
    TourActions.updateTourProgress({ id: groupId, progress: 0 });
    TourActions.setTourDisplayIndex({ panelGroupId: groupId, index });
    const data = this.#getViewData();
    const isSame = data?.view === this.#view; // a view that follows itself stays as it is, with the user's zoom
    this.#view = data?.view;
    if (data && !isSame) PanelActions.setView(data);
  }

  /** After a start the recorders answer one by one. Nobody waits for the next round to see the view of a later one. */
  #showLateView(): void {
    if (!this.#shown || this.#view || isInUse(this.#groupId)) return;
    const data = this.#getViewData();
    this.#view = data?.view;
    if (data) PanelActions.setView(data);
  }

  #getViewData(): ViewData | undefined {
    const item = TourStore.getActiveTourItem(this.#groupId);
    const view = item && ViewStore.getView(item.view);
    return view && getViewData(this.#groupId, view);
  }
}
