/*
 * Drives the tour bar with real taps and reads the outcome from `TourStore`, so bar, actions and
 * stores are tested together. Before each test the data are reset and one recorder gets two tours:
 * Round with three views and Alarm with one.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import TourActions from '../actions/TourActions';
import TourStore from '../stores/TourStore';
import { TourProgressBar } from './TourProgressBar';

const id = 'live';
const button = (name: string) => page.getByRole('button', { name, exact: true });

beforeEach(() => {
  ApplicationActions.resetAllData();
  const root = new KZWEB2.TourFolder('0', '', '0');
  // The second number is the dwell in seconds. Glimpse has 0, so it has a bar only while the tour
  // is paused. Of a name with a line break the bar shows the last line, here Lobby.
  const items = [
    new KZWEB2.TourItem(1, 30, 'North\nLobby'),
    new KZWEB2.TourItem(2, 0, 'Glimpse'),
    new KZWEB2.TourItem(3, 30, 'Yard'),
  ];
  const alarm = new KZWEB2.Tour('Alarm', root, [new KZWEB2.TourItem(1, 30, 'Dock')]);
  for (const server of listRecorders(1)) {
    TourActions.fetchToursSuccess(server, [new KZWEB2.Tour('Round', root, items), alarm], [root]);
  }
});

test('the bar names the view that is shown, and a tap on it pauses the tour and lets the user step through it', async () => {
  render(<TourProgressBar id={id} />);
  expect(page.getByRole('button').elements()).toEqual([]);

  TourActions.setTour({ id, tour: TourStore.getTour('Round') });
  // Progress above 0 lets the tap show that pausing also sets the count back: 4 becomes 0.
  TourActions.updateTourProgress({ id, progress: 4 });
  await userEvent.click(button('Lobby'));
  expect([TourStore.getActiveTourPlayState(id), TourStore.getActiveTourProgress(id)]).toEqual([false, 0]);
  // From the first view, Previous goes round to the last one, Yard. The next tap leads to Glimpse,
  // whose bar is there because a paused tour counts as at least 1 second.
  await userEvent.click(button('Previous'));
  await expect.element(button('Yard')).toBeVisible();
  await userEvent.click(button('Previous'));
  await userEvent.click(button('Glimpse'));
  // Once Glimpse plays, its dwell of 0 counts again and the bar goes. The step to Yard, with 30
  // seconds, brings it back.
  expect(TourStore.getActiveTourPlayState(id)).toBe(true);
  await expect.element(button('Glimpse')).not.toBeInTheDocument();
  expect(page.getByRole('button').elements()).toEqual([]);
  TourActions.nextView(id);
  await expect.element(button('Yard')).toBeVisible();
  await userEvent.click(button('Close'));
  expect(TourStore.getActiveTourId(id)).toBeUndefined();
});

test('the bar is large while the tour that is shown is paused, also after another page or the tour of an event', async () => {
  const { redraw } = render(<TourProgressBar key="before" id={id} />);
  TourActions.setTour({ id, tour: TourStore.getTour('Round') });
  await userEvent.click(button('Lobby'));
  // Another key makes React drop the first bar and mount a new one. That one is large as well,
  // since the pause is kept in the store and not in the component.
  redraw(<TourProgressBar key="after" id={id} />);
  await expect.element(button('Next')).toBeVisible();

  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink());
  EventMonitoringActions.showEvent({ event, tourId: 'Alarm' });
  await expect.element(button('Dock')).toBeVisible();
  // The tour of the event has its own play state: Round is paused, yet Alarm starts with a small
  // bar.
  expect(button('Next').query()).toBeNull();
  await userEvent.click(button('Dock'));
  expect(TourStore.getActiveTourPlayState(id)).toBe(false);

  // Round comes back still paused, so this tap on its name resumes it.
  EventMonitoringActions.restoreLive();
  await userEvent.click(button('Lobby'));
  expect(TourStore.getActiveTourPlayState(id)).toBe(true);
  await expect.element(button('Next')).not.toBeInTheDocument();
});
