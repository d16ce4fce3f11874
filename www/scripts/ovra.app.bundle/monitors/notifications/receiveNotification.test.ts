import { steadyNow } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { EventChecks } from '../../utils/eventMonitoring/EventChecks';
import { receiveNotification } from './receiveNotification';

const MOTION = 'motion';

/** The live page, on which a profile runs, and a web service that tells what has happened, as long as it answers. */
function runProfile() {
  forgetRun();
  stopTimers();
  const { server } = connectRecorder();
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night');
  const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '5', 1);
  profile.events = [new KZWEB2.EventMonitorLink(server.service, profile, MOTION, source)];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  ApplicationActions.changePage(PageTypes.live);

  const site = { answers: true, happened: [] as number[] };
  const asked = vi.spyOn(KZWEB2.EventMonitorProfile.prototype, 'checkEventLinks');
  asked.mockImplementation(function (this: KZWEB2.EventMonitorProfile, callback, duration = 1) {
    const [link] = this.events;
    const lately = site.happened.filter((time) => time >= steadyNow() - duration * 1000);
    const events = lately.map(() => new KZWEB2.EventMonitorLinkEvent(link, '5', '-1'));
    callback(new KZWEB2.ResponseStatus(site.answers), site.answers ? events : undefined);
  });
  const checks = new EventChecks();
  onTestFinished(() => {
    checks.stop();
    asked.mockRestore();
  });
  return site;
}

async function pass(seconds: number) {
  for (let second = 0; second < seconds; second++) {
    vi.advanceTimersByTime(1000);
    await nextTurn();
  }
}

type Site = ReturnType<typeof runProfile>;

test.each<{ what: string; meanwhile?: (site: Site) => void; notices: string[] }>([
  { what: 'is left out once a check has brought it', notices: [] },
  {
    what: 'appears where the checks fail, though they have brought the one before',
    meanwhile: (site) => Object.assign(site, { answers: false }),
    notices: [MOTION],
  },
  {
    what: 'appears where it has happened in a pause, before the checks began anew',
    meanwhile: () => {
      ApplicationActions.setRunState(true);
      const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 10_000); // the phone has slept
      onTestFinished(() => clock.mockRestore());
      ApplicationActions.setRunState(false);
    },
    notices: [MOTION],
  },
  {
    what: 'appears where the user has left the live page',
    meanwhile: () => ApplicationActions.changePage(PageTypes.cameras),
    notices: [MOTION],
  },
])('the notification of an event that belongs to the live page $what', async ({ meanwhile, notices }) => {
  const site = runProfile();
  site.happened.push(steadyNow());
  await pass(10);
  site.happened.push(steadyNow());
  meanwhile?.(site);
  const additionalData = { foreground: true, guid: MOTION, source_id: 5, extra_source_id: -1 };
  receiveNotification({ title: 'Motion', additionalData });
  await pass(5);
  expect(ApplicationStore.getState().inAppNotifications.map(({ id }) => id)).toEqual(notices);
});
