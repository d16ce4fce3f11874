/*
 * Brings the whole application into a state with much to store: a connected service, list
 * settings, event profiles, a push subscription and a display. `startUsedApplication` goes from
 * the fake phone and the demo to the running application, then fills its stores through actions.
 * Each stage waits for what the next one builds on, and the last waits look at the demo, so that
 * what was set has arrived there on return.
 */
import { expect } from 'vitest';
import EventMonitoringActions from '../../www/scripts/ovra.app.bundle/actions/EventMonitoringActions';
import PushNotificationsActions from '../../www/scripts/ovra.app.bundle/actions/PushNotificationsActions';
import UiStateActions from '../../www/scripts/ovra.app.bundle/actions/UiStateActions';
import VideoPushActions from '../../www/scripts/ovra.app.bundle/actions/VideoPushActions';
import type { PhoneShell } from '../../www/scripts/ovra.app.bundle/host/phoneShell';
import { EventMonitorSubscription } from '../../www/scripts/ovra.app.bundle/libs/push/EventMonitorSubscription';
import { stateContainer } from '../../www/scripts/ovra.app.bundle/stores/container';
import { expandListItems, filterList } from '../../www/scripts/ovra.app.bundle/stores/container/list';
import EventMonitoringStore from '../../www/scripts/ovra.app.bundle/stores/EventMonitoringStore';
import StartupStore from '../../www/scripts/ovra.app.bundle/stores/StartupStore';
import { type Demo, startDemo } from './demo';
import { startFakePhone } from './fakePhone';
import { auth, serverDefaults } from './operator';
import { startApplication, withServices } from './startApplication';

/**
 * Each name strains storage differently: quotes, backslash, markup and a line break need escaping;
 * a lone surrogate has no valid UTF-8 form; U+202E reverses the direction of text; and
 * `__proto__`, assigned as a key of a plain object, sets its prototype instead of adding an entry.
 */
const NAMES = [
  `"It's" a \\ <b>gate</b> & more\r\n`,
  'Ворота 正門 🚪',
  'half an emoji \ud83d',
  'שער \u202e1',
  'x'.repeat(500),
  '__proto__',
  'password',
];

/** An application that is connected to a site and has much to keep, under names that are hard to keep. */
export async function startUsedApplication(bridges: Partial<PhoneShell> = {}) {
  const phone = startFakePhone(bridges);
  const recorders = ['northGate', 'fieldStation'] as const;
  const demo = await startDemo({ recorders, serviceLogin: 'qdm', longSessionIds: true });
  await demo.pauseStreams(); // nobody watches, and to draw video keeps a busy machine from all else
  await startApplication(withServices({ url: demo.url, name: NAMES[0], auth, serverDefaults }));
  // Both recorders have to be completed before the lists are filled and the events set up.
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(recorders.length);
  // Every name serves as a key and as a value, so both sides of what is stored get the difficult
  // text.
  for (const name of NAMES) {
    stateContainer.dispatch(filterList(name, name));
    stateContainer.dispatch(expandListItems('cameras', [name]));
    UiStateActions.setListSelection({ id: name, selected: name });
  }
  await setUpEvents(demo);
  return { phone, demo };
}

/** Runs a profile, has its link notify the phone, and makes the phone a display. */
async function setUpEvents(demo: Demo) {
  // Profiles turn up in the store some time after the start. Without this wait the loop below
  // could run over an empty list and subscribe to nothing.
  await expect.poll(() => EventMonitoringStore.getProfile('Night')).toBeDefined();
  for (const profile of EventMonitoringStore.getProfiles()) {
    EventMonitoringActions.setActiveProfile(profile);
    for (const link of profile.events) {
      PushNotificationsActions.addSubscription(new EventMonitorSubscription(link, link.guid));
    }
  }
  EventMonitoringActions.setPlaying(false);
  // `join()` puts commas between the names, so the phone's name holds all the difficult ones at
  // once and is longer than 500 characters.
  VideoPushActions.setName(NAMES.join());
  VideoPushActions.setReceivingEnabled(true);
  // Links are counted over all push clients together, and a client without links adds nothing:
  // clients with 1 and 0 links give 1.
  const listLinks = async () => (await demo.pushClients()).flatMap(({ links }) => links);
  await expect.poll(listLinks).toHaveLength(1);
  await expect.poll(() => demo.displays()).toHaveLength(1);
}
