/*
 * Plays alarms to receiveNotification while event monitoring runs, and reads from the stores which
 * cards and cameras come of them. Most tests start from runProfile, whose fake web service answers
 * from site.happened: raise adds an event there and notifies the phone at once, while notify adds
 * none. As pass moves the clock, the outcome depends on the seconds between such calls. addShop
 * lists a second recorder with the same GUIDs, which stays out of reach until connect is called.
 * tapInDeadSpot starts instead from a tapped notification whose site can't be reached.
 */
import { steadyNow } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import { playLive } from '../../../../../test/browser/playLive';
import { seeLive } from '../../../../../test/browser/seeLive';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import StartupActions from '../../actions/StartupActions';
import { PageTypes } from '../../libs/PageTypes';
import { EventMonitorSubscription } from '../../libs/push/EventMonitorSubscription';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getLinkSideSerial } from '../../stores/eventMonitoring/linkSides';
import PanelStore from '../../stores/PanelStore';
import { AddressType } from '../../types/AddressType';
import { Permission } from '../../types/Permission';
import { PushNotificationTypes } from '../../types/PushNotificationTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey, getSubscriptionKey } from '../../types/StoreUtils';
import { runEventMonitoring } from '../../utils/eventMonitoring/runEventMonitoring';
import { receiveNotification } from './receiveNotification';

const { Video, Log } = KZWEB2.EventMonitorLinkTargetTypes;

/** The links of a profile by their GUIDs, and what each shows. */
const LINKS = {
  motion: { type: Video, priority: 3 },
  siren: { type: Video, priority: 1 },
  entry: { type: Log, priority: 1 },
};

type Guid = keyof typeof LINKS;

/** Has a recorder list a profile with all links, and gives that. */
function listProfile(server: KZWEB2.Server, name = 'Night'): KZWEB2.EventMonitorProfile {
  // The serial number equals the id, because site.happened names a recorder by server.id and the
  // fake check compares that with getLinkSideSerial.
  server.detailInfo = Object.assign(new KZWEB2.ServerDetailInfo(), { serialNo: server.id });
  const profile = new KZWEB2.EventMonitorProfile(server.service, name, 0, '', true);
  // All links have source '5', hence "Camera 5" on the cards. The index gives each a target of its
  // own: motion 0, siren 1, entry 2.
  profile.events = Object.entries(LINKS).map(([guid, { type, priority }], index) => {
    const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '5', 1);
    const target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, `${index}`, type);
    return new KZWEB2.EventMonitorLink(server.service, profile, guid, source, target, priority, false, 15);
  });
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  return profile;
}

/** The live page, on which a profile runs, and a web service that tells what has happened, as long as it answers. */
function runProfile() {
  forgetRun();
  stopTimers();
  const { server } = connectRecorder();
  EventMonitoringActions.setActiveProfile(listProfile(server));
  ApplicationActions.changePage(PageTypes.live);
  StartupActions.completeStartup();

  const site = { server, answers: true, happened: [] as { guid: Guid; time: number; recorder: string }[] };
  const asked = vi.spyOn(KZWEB2.EventMonitorProfile.prototype, 'checkEventLinks');
  // A function and not an arrow, because this has to be the profile that is being checked: two
  // shops may each have one, and each must answer from its own links.
  asked.mockImplementation(function (this: KZWEB2.EventMonitorProfile, callback, duration = 1) {
    // The duration is in seconds and the times are in milliseconds. A check over 6 seconds at
    // 20,000 brings what has happened from 14,000 on.
    const lately = site.happened.filter(({ time }) => time >= steadyNow() - duration * 1000);
    // The GUID alone would match the links of both shops, so the recorder has to match too. An
    // event of another recorder yields an empty list, which flatMap drops.
    const events = lately.flatMap(({ guid, recorder }) => {
      const link = this.events.find(
        (each) => each.guid === guid && getLinkSideSerial(each.source) === recorder,
      );
      return link ? new KZWEB2.EventMonitorLinkEvent(link, '5', '-1') : [];
    });
    callback(new KZWEB2.ResponseStatus(site.answers), site.answers ? events : undefined);
  });
  // Started only once the fake is in place, so that none of its checks gets to the real method.
  const stop = runEventMonitoring();
  onTestFinished(() => {
    stop();
    asked.mockRestore();
  });
  return site;
}

/**
 * Goes second by second, with turns for pending promises in between. One big leap would fire the
 * timers of all these seconds before anything that awaits could react, and the live picture would
 * not play meanwhile.
 */
async function pass(seconds: number) {
  for (let second = 0; second < seconds; second++) {
    vi.advanceTimersByTime(1000);
    await nextTurn();
    playLive();
    await nextTurn();
  }
}

type Site = ReturnType<typeof runProfile>;

/**
 * With foreground set, the notification counts as one that arrived while the user was looking, not
 * as one they tapped. The GUID is also the title, so the headers of cards tell which link they are
 * about.
 */
function notify(guid: Guid) {
  const additionalData = { foreground: true, guid, source_id: 5, extra_source_id: -1 };
  receiveNotification({ title: guid, additionalData });
}

/** Lets something happen, of which the phone is told at once. */
function raise({ happened, server }: Site, guid: Guid, recorder = server.id) {
  // The event comes first, so that a check made right after the notification can already find it.
  happened.push({ guid, time: steadyNow(), recorder });
  notify(guid);
}

const openCameras = () => ApplicationActions.changePage(PageTypes.cameras);

test.each<{ what: string; happen: (site: Site) => unknown; notices: Guid[] }>([
  { what: 'is left out where the live page shows it', happen: (site) => raise(site, 'motion'), notices: [] },
  {
    what: 'is left out where the user has seen it, and has gone elsewhere since',
    // Three seconds on the live page are enough to count as seen. The row that opens the cameras
    // at once, without any pass, expects a card instead.
    happen: async (site) => {
      raise(site, 'motion');
      await pass(3);
      openCameras();
    },
    notices: [],
  },
  {
    what: 'is left out where the user has cleared it, once they had seen it',
    happen: async (site) => {
      raise(site, 'motion');
      await pass(3);
      EventMonitoringActions.deleteReceivedEvents(
        EventMonitoringStore.getReceivedEvents().map(({ event }) => event),
      );
    },
    notices: [],
  },
  {
    what: 'appears where the user has gone elsewhere before',
    happen: (site) => {
      raise(site, 'motion');
      openCameras();
    },
    notices: ['motion'],
  },
  {
    what: 'appears where the live page shows a more important one',
    // The siren has priority 1 and motion has 3, so the siren takes the live page and motion is
    // left with a card.
    happen: (site) => {
      raise(site, 'motion');
      raise(site, 'siren');
    },
    notices: ['motion'],
  },
  {
    what: 'appears where the next one has taken its place at once',
    // One second on show is too short to count as seen, unlike the three seconds of the rows
    // above.
    happen: async (site) => {
      raise(site, 'motion');
      await pass(1);
      raise(site, 'siren');
    },
    notices: ['motion'],
  },
  {
    what: 'appears where there is nothing to show',
    happen: (site) => raise(site, 'entry'),
    notices: ['entry'],
  },
  {
    what: 'appears where the checks fail, though they have brought the one before',
    // The checks stop answering only now, after 20 seconds in which they worked. The earlier
    // motion that they have brought must not be taken for this one.
    happen: (site) => {
      site.answers = false;
      raise(site, 'motion');
    },
    notices: ['motion'],
  },
  {
    what: 'appears where it has happened in a pause, and no web service remembers it',
    // The event comes before the pause and the notification after it, hence no raise, which would
    // do both at once. Date.now leaps by 100 seconds in between.
    happen: (site) => {
      site.happened.push({ guid: 'motion', time: steadyNow(), recorder: site.server.id });
      ApplicationActions.setRunState(true);
      const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 100_000); // the phone has slept
      onTestFinished(() => clock.mockRestore());
      ApplicationActions.setRunState(false);
      notify('motion');
    },
    notices: ['motion'],
  },
])('the notification of an event that belongs to the live page $what', async ({ happen, notices }) => {
  const site = runProfile();
  // An earlier motion of which the phone is not told. Every row thus begins with an event of the
  // same link already known, which must not be mistaken for the one that the row is about.
  site.happened.push({ guid: 'motion', time: steadyNow(), recorder: site.server.id });
  await pass(20);
  await happen(site);
  await pass(6);
  expect(ApplicationStore.getState().inAppNotifications.map(({ header }) => header)).toEqual(notices);
});

/** Lists another shop that was set up from the same configuration. */
function addShop({ server }: Site, profileName?: string) {
  server.sessionId = 'new'; // the one of other tests may count as silent
  const { server: shop } = listRecorder(server.service, '14');
  if (server.userGroup) shop.setUserGroup(server.userGroup);
  const profile = listProfile(shop, profileName);
  const { events } = profile;
  const [link] = events;
  // Subscribes to the first link only, which is motion. The siren of this shop has no
  // subscription.
  if (link) PushNotificationsActions.addSubscription(new EventMonitorSubscription(link, link.guid));
  // Left to the caller, since some tests need the shop listed but out of reach.
  const connect = () => {
    ServerActions.enableServer(shop);
    ServerActions.performLoginSuccess(shop, ServerLoginTypes.none);
  };
  return { shop, profile, events, connect };
}

test('where two shops have the same links, a notification means the one whose event has come', async () => {
  const site = runProfile();
  const { shop, connect } = addShop(site);
  connect();
  await pass(20);
  // Both shops know this GUID, but only the second has an event for it, so its camera has to
  // appear and no card.
  raise(site, 'motion', shop.id);
  await pass(6);
  expect([getShown(), getCards()]).toEqual([[getServerKey(shop)], []]);

  await pass(20);
  // The siren of the first shop occupies the live page, so the motion of the second becomes a
  // card, which names Recorder 14 as its place.
  raise(site, 'siren');
  raise(site, 'motion', shop.id);
  await pass(6);
  expect(getCards()).toEqual(['motion: Motion - Recorder 14 - Camera 5']);
  const show = async (act: () => void) => {
    act();
    await pass(3);
    return { shown: getShown(), events: EventMonitoringStore.getReceivedEvents().length };
  };
  const events = EventMonitoringStore.getReceivedEvents().length;
  // The number of received events stays the same, since the card opens the event that is already
  // there and adds no second one.
  expect(await show(() => tapOnCard('Apply'))).toEqual({ shown: [getServerKey(shop)], events });

  await pass(80);
  // Without foreground the notification counts as tapped. It has to open the new event of the
  // second shop, which adds exactly one to those received.
  const tapOnPhone = () => {
    site.happened.push({ guid: 'motion', time: steadyNow(), recorder: shop.id });
    receiveNotification({ additionalData: { guid: 'motion', source_id: 5, extra_source_id: -1 } });
  };
  const { length } = EventMonitoringStore.getReceivedEvents();
  expect(await show(tapOnPhone)).toEqual({ shown: [getServerKey(shop)], events: length + 1 });
});

test('an alarm that the live page shows is told once, though another shop with the same links is out of reach', async () => {
  const site = runProfile();
  // The shop is not connected, so no check can tell whether it raised the alarm too. The event of
  // the first shop has to be enough to account for the notification.
  addShop(site);
  await pass(20);
  raise(site, 'motion');
  await pass(6);
  expect([getShown(), getCards()]).toEqual([[getServerKey(site.server)], []]);
});

test('each notification needs an event of its own, since another shop with the same links may have no other sign of an alarm', async () => {
  const site = runProfile();
  addShop(site);
  await pass(20);
  raise(site, 'motion');
  await pass(2);
  // Two notifications two seconds apart, each with an event of its own, so neither leaves a card.
  raise(site, 'motion');
  await pass(6);
  expect(getCards()).toEqual([]);
  await pass(20);
  raise(site, 'motion');
  await pass(1);
  // The second notification for a single event. The event accounts for one of them, and the other
  // is left as a card.
  notify('motion');
  await pass(6);
  expect(getCards()).toEqual(['motion: ']); // without a place, which would be that of the first shop
});

test('an alarm is told once and opened at its own shop, also where the profile of each shop has another name', async () => {
  const site = runProfile();
  const { shop, profile, connect } = addShop(site, 'Night 14');
  connect();
  // Makes the profile of the second shop the active one. It shares the GUIDs with "Night" but not
  // the name, so the two can't be matched by name.
  EventMonitoringActions.setActiveProfile(profile);
  await pass(20);
  raise(site, 'motion', shop.id);
  await pass(6);
  expect([getShown(), getCards()]).toEqual([[getServerKey(shop)], []]);

  await pass(20);
  raise(site, 'siren', shop.id);
  raise(site, 'motion', shop.id);
  await pass(6);
  expect(getCards()).toEqual(['motion: Motion - Recorder 14 - Camera 5']);
  await pass(80);
  tapOnCard('Apply');
  await pass(3);
  expect([getActiveProfile(), getShown()]).toEqual(['Night 14', [getServerKey(shop)]]);
});

test('an event is opened soon, though another shop that may have raised it is out of reach', async () => {
  const site = runProfile();
  addShop(site);
  openCameras();
  await pass(20);
  site.happened.push({ guid: 'motion', time: steadyNow(), recorder: site.server.id });
  await pass(1);
  // The event happened a second ago, but its notification says 20 seconds. It has to be found in
  // spite of the difference.
  const time = new Date(Date.now() - 20_000).toISOString(); // the clock of the recorder is behind
  receiveNotification({ additionalData: { guid: 'motion', source_id: 5, extra_source_id: -1, time } });
  // Eight seconds have to do, well short of the half minute for which a tapped notification may
  // wait, though the other shop never answers.
  await pass(8);
  expect(getShown()).toEqual([getServerKey(site.server)]);
});

test('a card names no place by the event that another shop has raised a while before, and opens its own', async () => {
  const site = runProfile();
  const { shop, connect } = addShop(site);
  connect();
  openCameras();
  await pass(20);
  site.happened.push({ guid: 'motion', time: steadyNow(), recorder: site.server.id });
  await pass(10);
  raise(site, 'motion', shop.id);
  // Read before any time passes, when the only motion that a check can have brought is the one the
  // first shop raised ten seconds earlier. Naming that shop would be wrong, so the place stays
  // empty.
  expect(getCards()).toEqual(['motion: ']);
  await pass(3);
  tapOnCard('Apply');
  await pass(3);
  expect(getShown()).toEqual([getServerKey(shop)]);
});

test('alarms of two shops with the same links make a card each', async () => {
  const site = runProfile();
  const { shop, connect } = addShop(site);
  connect();
  openCameras();
  for (const { id } of [site.server, shop]) {
    await pass(20);
    site.happened.push({ guid: 'motion', time: steadyNow(), recorder: id });
    // Unlike raise, this leaves two seconds between event and notification. A check can bring the
    // event first, and the card can name its shop right away.
    await pass(2);
    notify('motion');
  }
  const nameOf = ({ name }: KZWEB2.Server) => `motion: Motion - ${name} - Camera 5`;
  expect(getCards()).toEqual([nameOf(site.server), nameOf(shop)]);
});

test.each([
  { when: 'is over, and another shop has the same', wait: () => pass(6) },
  {
    when: 'is forgotten, since the phone has slept meanwhile',
    wait: async ({ happened, server }: Site) => {
      // After 80 seconds, a siren of the first shop and another 20, the motion on the card is long
      // past. The tap still has to lead to the second shop.
      await pass(80);
      happened.push({ guid: 'siren', time: steadyNow(), recorder: server.id });
      await pass(20);
    },
  },
])('a card opens the event of the shop that it names, also once that $when', async ({ wait }) => {
  const site = runProfile();
  const { shop, events, connect } = addShop(site);
  // Shortened so that the event has ended after the 4 seconds before the card is read and the 6 of
  // the first row.
  for (const link of events) link.timeout = 5;
  connect();
  await pass(20);
  raise(site, 'siren');
  raise(site, 'motion', shop.id);
  await pass(4);
  expect(getCards()).toEqual(['motion: Motion - Recorder 14 - Camera 5']);
  // Taken before the wait, so that the tap below uses the action of this very card, whatever has
  // become of the card by then.
  const apply = findButton('Apply');
  // The first shop now has the newer motion. Going by the GUID and the latest event would open the
  // wrong camera.
  site.happened.push({ guid: 'motion', time: steadyNow(), recorder: site.server.id });
  await wait(site);
  apply.onTap?.(() => {});
  await pass(3);
  expect(getShown()).toEqual([getServerKey(shop)]);
});

test('two cameras that trigger one link make two cards, and each says once which camera it was', () => {
  runProfile();
  openCameras();
  const tell = (cameraId: number, message = '') =>
    receiveNotification({
      title: 'Night',
      message,
      additionalData: { foreground: true, guid: 'motion', source_id: cameraId, extra_source_id: -1 },
    });
  tell(3);
  tell(4, 'Somebody is in the yard');
  // Never seen in the result, because the next message about camera 5 replaces it: six
  // notifications make five cards. That one names the camera itself, if in small letters, so no
  // place is put above it.
  tell(5, 'Somebody is at Camera 5');
  tell(5, 'Somebody is still at camera 5.');
  // "Camera 12" contains "Camera 1" but is another camera, so the place still has to be added.
  tell(1, 'Somebody is at Camera 12');
  // There is no name to show for camera 99, so the card has the message alone.
  tell(99, 'Somebody is there');
  expect(ApplicationStore.getState().inAppNotifications.map(({ content }) => content)).toEqual([
    'Motion - Camera 3',
    'Motion - Camera 4\nSomebody is in the yard',
    'Somebody is still at camera 5.',
    'Motion - Camera 1\nSomebody is at Camera 12',
    'Somebody is there',
  ]);
});

test('sightings by one camera make a card for each person and each rule, and one for all whom nobody knows', () => {
  forgetRun();
  const tell = (message: string, person = '', rule = 'Face at the entrance') =>
    receiveNotification({
      message,
      additionalData: {
        ...{ foreground: true, rule_name: rule, rule_id: 1, server_id: '2', source_type: 1 },
        ...{ source_id: { id: 5 }, metadata: [{ key: 'PersonKey', value: person }] },
      },
    });
  tell('Ann', 'a');
  tell('Ben', 'b');
  // Replaces the first card of the same person and keeps its position, ahead of Ben.
  tell('Ann again', 'a');
  tell('Somebody');
  tell('Somebody else');
  // The rule_id is 1 here as well, and only the name differs. That has to be enough for a card of
  // its own.
  tell('Somebody at another site', '', 'Face at the gate');
  expect(ApplicationStore.getState().inAppNotifications.map(({ content }) => content)).toEqual([
    'Ann again',
    'Ben',
    'Somebody else',
    'Somebody at another site',
  ]);
});

/** Taps the notification of a link, to whose profile the user has subscribed, while no recorder is in reach. */
async function tapInDeadSpot(minutesAgo = 5) {
  forgetRun();
  stopTimers();
  const { server, camera } = connectRecorder(Permission.live.eventMonitor);
  const { service } = server;
  const profile = new KZWEB2.EventMonitorProfile(service, 'Night', 0, '', true);
  const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '5', 1);
  const target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, '1', Video);
  const link = new KZWEB2.EventMonitorLink(service, profile, 'motion', source, target, 1, false, 15);
  profile.events = [link];
  const key = getSubscriptionKey(link, PushNotificationTypes.eventMonitoring);
  // The subscription is what the phone knows of the link while the profile is neither listed nor
  // active. It lets a card say "Motion - Camera 5".
  PushNotificationsActions.addSubscription(new EventMonitorSubscription(link, key));
  StartupActions.completeStartup();
  ApplicationActions.changePage(PageTypes.configuration);

  // Puts the web service out of reach before the notification comes, so that the tap finds nobody
  // to ask.
  ServiceActions.performAddressSelectionError(service, 'silent');
  const time = new Date(Date.now() - minutesAgo * 60_000).toISOString();
  receiveNotification({ title: 'Gate', additionalData: { guid: 'motion', source_id: 5, time } });
  await pass(2);
  const found = { address: 'http://gate.example/', type: AddressType.external };
  // Each test decides when and in which order the site returns. comeBack alone makes it reachable
  // but brings no profile, so the link can't be opened yet.
  return {
    comeBack: () => ServiceActions.performAddressSelectionSuccess(service, found),
    listProfile: () => EventMonitoringActions.fetchProfilesSuccess(server, [profile]),
    setClock: (minutesBehind: number) => seeLive(camera(0), -minutesBehind * 60_000),
  };
}

/**
 * Joins header and content, so 'motion: ' stands for a card whose content is empty.
 */
const getCards = () =>
  ApplicationStore.getState().inAppNotifications.map(({ header, content }) => `${header}: ${content}`);

/**
 * Looks at the active card only. A test that expects a button on another card fails here with an
 * error instead of tapping on the wrong one.
 */
const findButton = (name: string) => {
  const card = ApplicationStore.getActiveInAppNotification();
  const button = card?.buttons?.find(({ content }) => content === name);
  if (!card || !button) throw new Error(`There is no card with "${name}".`);
  return { ...button, cardId: card.id };
};

const tapOnCard = (name: string) => {
  // The button is looked up before its card is deleted, since afterwards another card would be the
  // active one.
  const { onTap, cardId } = findButton(name);
  ApplicationActions.deleteInAppNotification(cardId);
  onTap?.(() => {});
};

const getShown = () => PanelStore.getCameras('live').map(({ camera }) => camera.serverKey);

const getActiveProfile = () => EventMonitoringStore.getActiveProfile()?.name;

test('a tapped notification waits for as long as no recorder is in reach, and half a minute for those that are', async () => {
  const { comeBack } = await tapInDeadSpot();
  const getNotices = () => ApplicationStore.getState().snackbars.map(({ message }) => message);
  // A whole minute, twice the limit for recorders in reach, must not end the waiting while none
  // is.
  await pass(60);
  expect([getNotices(), getCards()]).toEqual([[], ['Gate: Loading…']]);
  comeBack();
  await pass(29);
  expect(getNotices()).toEqual([]);
  // 29 + 2 = 31 seconds since the site came back, just past the half minute. The profile is never
  // listed, so the event is given up with a notice.
  await pass(2);
  expect([getNotices(), getCards()]).toEqual([['This event could not be opened.'], []]);
});

test.each<{ what: string; act: () => unknown; profile: string | undefined }>([
  {
    what: 'is waited for on the live page',
    act: () => ApplicationActions.changePage(PageTypes.live),
    profile: 'Night',
  },
  { what: 'is given up on any other page', act: openCameras, profile: undefined },
  { what: 'is given up by "Dismiss"', act: () => tapOnCard('Dismiss'), profile: undefined },
  {
    what: 'outlasts a short look at another application',
    act: async () => {
      ApplicationActions.setRunState(true);
      await pass(60);
      ApplicationActions.setRunState(false);
    },
    profile: 'Night',
  },
])('an event that is on its way $what', async ({ act, profile }) => {
  // The user has touched the page at some time but not in the last moments, so nothing here can
  // pass for a fresh tap.
  const touched = { hasBeenActive: true, isActive: false };
  const activation = vi.spyOn(Navigator.prototype, 'userActivation', 'get').mockReturnValue(touched);
  onTestFinished(() => activation.mockRestore());
  const { comeBack, listProfile } = await tapInDeadSpot();
  await act();
  // Lets the act take effect before the site returns. Otherwise the event might be opened before
  // it could be given up.
  await pass(1);
  comeBack();
  listProfile();
  await pass(2);
  expect([getActiveProfile(), getCards()]).toEqual([profile, []]);
});

test('an event that was still on its way when the phone was put away is offered hours later, and not opened', async () => {
  const { comeBack, listProfile } = await tapInDeadSpot();
  ApplicationActions.setRunState(true);
  await pass(1);
  // A single leap, since pass would take 10,800 rounds for three hours. Compare the minute in the
  // background above, after which the event is still opened.
  vi.advanceTimersByTime(3 * 3_600_000);
  ApplicationActions.setRunState(false);
  comeBack();
  listProfile();
  await pass(2);
  expect(getActiveProfile()).toBe(undefined);
  // The four digits are the year: the card gives the date on its first line and the place on its
  // second.
  expect(getCards()).toEqual([expect.stringMatching(/^Gate: .*\d{4}.*\nMotion - Camera 5$/)]);
  expect(ApplicationStore.getActiveInAppNotification()?.timeout).toBe(undefined); // they may look later
  tapOnCard('Apply');
  await pass(1);
  expect(getActiveProfile()).toBe('Night');
});

test('an event of weeks ago is offered with its date, and opened once the user has read that', async () => {
  // 21 × 24 × 60 = 30,240 minutes, which is three weeks.
  const { comeBack, listProfile } = await tapInDeadSpot(21 * 24 * 60);
  comeBack();
  listProfile();
  await pass(2);
  expect([getActiveProfile(), getCards()]).toEqual([
    undefined,
    [expect.stringMatching(/^Gate: .*\d{4}.*\nMotion - Camera 5$/)],
  ]);
  tapOnCard('Apply');
  await pass(1);
  expect([getActiveProfile(), getCards()]).toEqual(['Night', []]);
});

test('old events of one link that are tapped one after the other all wait for their answer, and hold up no alarm', async () => {
  const { comeBack, listProfile } = await tapInDeadSpot(21 * 24 * 60);
  comeBack();
  listProfile();
  await pass(2);
  const time = '2020-02-03T12:00:00Z';
  receiveNotification({ title: 'Gate', additionalData: { guid: 'motion', source_id: 5, time } });
  await pass(2);
  // The event of 2020 was tapped last and stands first. The one of three weeks ago keeps its own
  // card, though both are of the same link and camera.
  const offered = [expect.stringContaining('2020'), expect.not.stringContaining('2020')];
  expect(getCards()).toEqual(offered);

  for (const id of ['1', '2', '3', '4', '5', '6']) {
    ApplicationActions.setInAppNotification({ id, header: id, content: '' });
  }
  notify('motion');
  // Of the seven cards that have come, "2" has given way and six remain. Both offers stay as well,
  // behind the news.
  const news = ['1: ', '3: ', '4: ', '5: ', '6: ', 'motion: Motion - Camera 5'];
  expect(getCards()).toEqual([...news, ...offered]);
});

test('a card that has outlasted a long pause says when its event was before it opens it', async () => {
  const { comeBack, listProfile } = await tapInDeadSpot();
  // Clears the first notification away, so that the card tapped below can only be that of the
  // second.
  tapOnCard('Dismiss');
  comeBack();
  listProfile();
  await pass(2);
  const time = new Date().toISOString();
  receiveNotification({
    title: 'Gate',
    additionalData: { foreground: true, guid: 'motion', source_id: 5, time },
  });
  // Kept from before the spy, since a mock that called Date.now itself would call itself without
  // end.
  const { now } = Date;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 3 * 3_600_000);
  onTestFinished(() => clock.mockRestore());
  tapOnCard('Apply');
  await pass(2);
  expect([getActiveProfile(), getCards()]).toEqual([
    undefined,
    [expect.stringMatching(/^Gate: .*\d{4}.*\nMotion - Camera 5$/)],
  ]);
});

test('an event of just now is opened at once, also where the clock of its recorder is behind', async () => {
  const { comeBack, listProfile, setClock } = await tapInDeadSpot(20);
  // By its time the event is 20 minutes old, but the live picture shows a clock that is 20 minutes
  // behind. Together they make it an event of just now, which needs no question.
  setClock(20);
  comeBack();
  listProfile();
  await pass(2);
  expect([getActiveProfile(), getCards()]).toEqual(['Night', []]);
});

test('whatever arrives is shown before the event that is on its way', async () => {
  await tapInDeadSpot();
  // The siren is not among the links of this profile, so its card has no place. It still goes
  // ahead of the card that is loading.
  notify('siren');
  expect(getCards()).toEqual(['siren: ', 'Gate: Loading…']);
});
