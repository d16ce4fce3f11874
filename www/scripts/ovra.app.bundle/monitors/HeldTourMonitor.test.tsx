/*
 * Checks when a tour that is held up by a camera in focus or an open menu is freed, and when it
 * must not be. `playTour` puts a playing tour on the live page with the monitor beside it, and the
 * clock is stopped so that minutes pass at once. Actions run in `flushSync`, so the monitor's
 * effect has started or stopped its timer before time moves on.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';
import { isInUse } from '../utils/isInUse';
import { HeldTourMonitor } from './HeldTourMonitor';

const MINUTE = 60_000;

/** A playing tour on the live page, and a monitor beside it. */
function playTour() {
  const recorder = listRecorder(addService('http://gate.example'));
  // An empty tour will do, as the monitor asks only for the id of the active tour and whether it
  // is paused.
  TourActions.setTour({ id: 'live', itemId: 'Gates', tour: {} as KZWEB2.Tour });
  render(<HeldTourMonitor />);
  const focus = () =>
    flushSync(() => PanelActions.setFocusCamera({ groupId: 'live', camera: recorder.camera(1), slot: 0 }));
  return { ...recorder, focus };
}

beforeEach(() => {
  ApplicationActions.resetAllData();
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.changePage(PageTypes.live);
  stopClock();
});

test('a camera in focus and an open menu go when nobody has touched the page for ten minutes', () => {
  const { focus } = playTour();
  focus();
  passTime(9 * MINUTE);
  // The key comes at nine minutes and starts the ten anew, so the focus is still there after
  // eighteen.
  flushSync(() => document.body.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true })));
  passTime(9 * MINUTE);
  expect(PanelStore.getFocusCamera('live')).toMatchObject({ slot: 0 });
  // Opening the menu is no touch and leaves the held group the same, so the timer runs on: nine
  // minutes and one more make the ten.
  flushSync(() => ApplicationActions.setContextMenuDisplay(true));
  passTime(MINUTE);
  expect([isInUse('live'), ApplicationStore.getContextMenuDisplay()]).toEqual([false, false]);
});

// The first four cases make the monitor find no held tour, so its timer is stopped. In the last
// one the tour stays held, and the pressed button counts as activity.
test.each<{ who: string; happen: (site: ReturnType<typeof playTour>) => void }>([
  { who: 'watches without a tour', happen: () => TourActions.removeTour('live') },
  { who: 'has paused the tour', happen: () => TourActions.pauseTour('live') },
  {
    who: 'talks',
    happen: ({ audioDevice: device }) => HostDeviceActions.audioCaptureActive({ device, isActive: true }),
  },
  { who: 'has put the phone aside', happen: () => ApplicationActions.setRunState(true) },
  {
    who: 'holds a button',
    happen() {
      const press = (type: string) =>
        document.body.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1, isPrimary: true }));
      press('pointerdown');
      // The button stays down for the whole test and is released only at its end, so that the next
      // test does not begin with it held.
      onTestFinished(() => void press('pointerup'));
    },
  },
])('whoever $who keeps the camera in focus', ({ happen }) => {
  const site = playTour();
  site.focus();
  flushSync(() => happen(site));
  // Six times the monitor's patience, counted from a focus that had already started the timer.
  passTime(60 * MINUTE);
  expect(PanelStore.getFocusCamera('live')).toMatchObject({ slot: 0 });
});
