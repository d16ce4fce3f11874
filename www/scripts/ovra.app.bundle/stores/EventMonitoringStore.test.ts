/*
 * Takes the store through the life of event profiles: joining links from several recorders,
 * missing those that do not report, and carrying the running profile and its unread events over a
 * restart. The tests feed it through actions, as recorders and users would, and read it back
 * through its static getters. A restart is played by taking the storage document, forgetting the
 * run or logging out, and loading the document again; links and events come back once the
 * recorders list their profiles anew. The whole run is forgotten before each test, so none depends
 * on another.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { seeLive } from '../../../../test/browser/seeLive';
import * as KZWEB2 from '../../api-v2';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import type { StoredDocument } from '../types/StoredDocument';
import { getServerKey } from '../types/StoreUtils';
import { findSource, findTarget } from './aggregators/eventLinks';
import EventMonitoringStore from './EventMonitoringStore';
import { getLinkSideServer } from './eventMonitoring/linkSides';

const { VideoMotion } = KZWEB2.EventMonitorLinkSourceTypes;
const { Video } = KZWEB2.EventMonitorLinkTargetTypes;

beforeEach(forgetRun);

/** A profile as one recorder lists it: of a link, it knows only the side that is its own. */
function createProfile(
  server: KZWEB2.Server,
  name: string,
  side: 'source' | 'target' | 'both',
  guid = 'link',
) {
  const profile = new KZWEB2.EventMonitorProfile(server.service, name, 0, '', true);
  // Each side names its recorder by the session it has at this moment. Tests that change the
  // session later rely on this: the store has to remember the recorder itself, not the number.
  const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '1', VideoMotion);
  const target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, '2', Video);
  // A side that belongs to another recorder is an object made without arguments, not undefined, so
  // its mere presence says nothing about whether the recorder knows it.
  profile.events = [
    new KZWEB2.EventMonitorLink(
      server.service,
      profile,
      guid,
      side === 'target' ? new KZWEB2.EventMonitorLinkSource() : source,
      side === 'source' ? new KZWEB2.EventMonitorLinkTarget() : target,
    ),
  ];
  return profile;
}

/**
 * Without profiles this reports an empty list, which is an answer as well: it differs from a
 * recorder that has not reported yet.
 */
const list = (server: KZWEB2.Server, ...profiles: readonly KZWEB2.EventMonitorProfile[]) =>
  EventMonitoringActions.fetchProfilesSuccess(server, profiles);

/**
 * The name is set before the login is reported as done. The restart test below depends on it to
 * tell the same user from somebody else.
 */
function logIn(server: KZWEB2.Server, username: string) {
  const loginType = ServerLoginTypes.explicit;
  ServerActions.updateServerSettings({ server, loginType, username, password: 'a' });
  ServerActions.performLoginSuccess(server, loginType);
}

const getNames = () => EventMonitoringStore.getProfiles().map(({ name }) => name);

test('a link between two web services is put together, and keeps its recorders through new sessions', () => {
  const [one, other] = [
    listRecorder(addService('http://one.test/')),
    listRecorder(addService('http://two.test/')),
  ];
  // Kept in a variable because the end of the test looks at this very object again.
  const onTarget = createProfile(one.server, 'Night', 'target');
  list(one.server, onTarget);
  list(
    other.server,
    createProfile(other.server, 'Night', 'source'),
    createProfile(other.server, 'Day', 'both'),
  );
  // Three lists give two names: the halves of "Night" have become one profile, which keeps the
  // place of its first listing.
  expect(getNames()).toEqual(['Night', 'Day']);
  // Both recorders have the session "0x1", and get others now.
  one.server.sessionId = '0x77';
  other.server.sessionId = '0x78';
  const [link] = EventMonitoringStore.getProfile('Night')?.events ?? [];
  if (!link?.source) throw new Error('The link has a source.');
  // The joined link belongs to the web service that has the source, although the side with the
  // target was listed first.
  expect(link.service).toBe(other.server.service);
  expect(findSource(link.source)).toMatchObject({ server: other.server });
  expect(findTarget(new KZWEB2.EventMonitorLinkEvent(link, '1'))).toMatchObject({
    camera: { server: one.server },
  });
  // The blank source of the listed object is still blank: joining must not write into what a
  // recorder has handed over.
  expect(onTarget.events[0]?.source?.type).toBe(0);
});

test('a link of a recorder that two web services list has a source at each, and keeps the other when one goes', () => {
  const [one, other] = [
    listRecorder(addService('http://one.test/')),
    listRecorder(addService('http://two.test/')),
  ];
  // A second recorder at the first web service. It stays logged in when the first one is logged
  // out below, so the target side of the link remains.
  const { server: target } = listRecorder(one.server.service, '2');
  const getSourceServers = () => EventMonitoringStore.getLinkSources('link').map(getLinkSideServer);
  list(target, createProfile(target, 'Night', 'target'));
  // The blank source in the target's list must not count as a source.
  expect(getSourceServers()).toEqual([]);
  // Both lists use the same link id, so the sources can be told apart only by the recorder that
  // each belongs to.
  for (const { server } of [one, other]) list(server, createProfile(server, 'Night', 'source'));
  expect(getSourceServers()).toEqual([one.server, other.server]);
  ServerActions.performLogout(one.server, ServerLoginTypes.none);
  expect(getSourceServers()).toEqual([other.server]);
});

test('a recorder that nobody can log in to any more is missed after a restart, until it is known that nothing begins there', () => {
  const { server: locked } = listRecorder(addService('http://one.test/'));
  const { server: open } = listRecorder(locked.service, '2');
  // Other link ids than the default keep "near" and "far" two separate links of one profile, so
  // the list of one recorder cannot stand in for the other's.
  const listAll = () => list(open, createProfile(open, 'Night', 'source', 'near'));
  listAll();
  list(locked, createProfile(locked, 'Night', 'source', 'far'));
  const [night] = EventMonitoringStore.getProfiles();
  // The profile has to run before the document is taken, since it is the running profile that
  // misses its recorders after the restart.
  if (night) EventMonitoringActions.setActiveProfile(night);
  const stored = EventMonitoringStore.toStorageData();
  forgetRun();
  EventMonitoringActions.loadStorageData(stored);
  // The web service returns under its former slug, so that what was stored for it can be matched
  // with it again.
  addService('http://one.test/', { slug: locked.service.slug });
  ServiceActions.fetchServersSuccess(locked.service, [locked, open]);
  // The locked recorder is switched on but lists nothing, while the open one answers. That
  // difference is what makes it missed.
  ServerActions.enableServer(locked);
  listAll();
  expect(EventMonitoringStore.getMissingReporters()).toEqual([getServerKey(locked)]);
  // The empty list settles that no link begins here. The log-out that follows must not make the
  // recorder missed again.
  list(locked);
  ServerActions.performLogout(locked, ServerLoginTypes.none);
  expect(EventMonitoringStore.getMissingReporters()).toEqual([]);
});

test('an event of a copied link waits after a restart for its own recorder, which is missed until then', () => {
  const { server: near } = listRecorder(addService('http://one.test/'));
  const { server: far } = listRecorder(near.service, '2');
  const shops = [near, far];
  for (const server of shops) {
    // Both recorders list a link with the same id, as after copying a configuration. The id cannot
    // tell them apart, so each gets a serial number of its own.
    server.detailInfo = Object.assign(new KZWEB2.ServerDetailInfo(), { serialNo: `G-${server.id}` });
    list(server, createProfile(server, 'Night', 'both'));
  }
  const [night] = EventMonitoringStore.getProfiles();
  if (night) EventMonitoringActions.setActiveProfile(night);
  const events = EventMonitoringStore.getActiveLinks().map(
    (link) => new KZWEB2.EventMonitorLinkEvent(link, '1'),
  );
  // One event for each recorder's link, both at the same time.
  EventMonitoringActions.addReceivedEvents({ events, time: new Date() });
  const stored = EventMonitoringStore.toStorageData();
  forgetRun();
  EventMonitoringActions.loadStorageData(stored);
  addService('http://one.test/', { slug: near.service.slug });
  ServiceActions.fetchServersSuccess(near.service, shops);
  shops.forEach((server) => void ServerActions.enableServer(server));
  const getShops = () =>
    EventMonitoringStore.getReceivedEvents().map(({ event }) => getLinkSideServer(event.eventLink?.source));
  list(near, createProfile(near, 'Night', 'both'));
  // The link id of the other event is known by now too, but from the wrong recorder. That event
  // has to wait instead of being attached to this link.
  expect(getShops()).toEqual([near]);
  expect(EventMonitoringStore.getMissingReporters()).toEqual([getServerKey(far)]);
  list(far, createProfile(far, 'Night', 'both'));
  // Sets are compared because equal times leave the order of the two events open.
  expect(new Set(getShops())).toEqual(new Set(shops)); // both have happened at the same time
  expect(EventMonitoringStore.getMissingReporters()).toEqual([]);
});

test.each([
  {
    end: 'the user runs the profile anew',
    act: () => {
      // Fetched before the profile is stopped, so that the same one can be started again.
      const night = EventMonitoringStore.getProfile('Night');
      EventMonitoringActions.deleteActiveProfile();
      if (night) EventMonitoringActions.setActiveProfile(night);
    },
  },
  {
    end: 'the user switches its web service off',
    act: ({ service }: KZWEB2.Server) => ServiceActions.disableService(service),
  },
])('a recorder that has not come back after a power cut is missed until $end', ({ act }) => {
  const { server: lost } = listRecorder(addService('http://one.test/'));
  const { server: open } = listRecorder(addService('http://two.test/'));
  for (const server of [lost, open]) {
    ServerActions.enableServer(server);
    // The server key as link id gives each recorder a link of its own, so the one that remains
    // cannot cover for the lost one.
    list(server, createProfile(server, 'Night', 'source', getServerKey(server)));
  }
  const [night] = EventMonitoringStore.getProfiles();
  if (night) EventMonitoringActions.setActiveProfile(night);
  // Dropping stands for a recorder that went away by itself. Unlike a log-out by the user, it
  // leaves the recorder missed.
  ServerActions.dropServer(lost);
  expect(EventMonitoringStore.getMissingReporters()).toEqual([getServerKey(lost)]);
  act(lost);
  expect(EventMonitoringStore.getMissingReporters()).toEqual([]);
});

test('a list that says the same wakes nobody', () => {
  const { server } = listRecorder(addService('http://one.test/'));
  list(server, createProfile(server, 'Night', 'both'));
  const before = EventMonitoringStore.getState();
  // Even a new session and newly made profile objects count as the same list, so the comparison
  // has to go by content.
  server.sessionId = '0x99';
  list(server, createProfile(server, 'Night', 'both'));
  // Identity matters here, not equality: the state must be the very same object, or listeners
  // would be woken for nothing.
  expect(EventMonitoringStore.getState()).toBe(before);
  // The counterpart: a list with another link id has to be taken in, so the store cannot simply
  // ignore repeated lists.
  list(server, createProfile(server, 'Night', 'both', 'other link'));
  expect(EventMonitoringStore.getLink('other link')).toBeDefined();
});

test('a profile outlives a log-out, another address and recorders that are switched off, and ends with the last web service that has reported it', () => {
  const [one, other] = [
    listRecorder(addService('http://one.test/')),
    listRecorder(addService('http://two.test/')),
  ];
  for (const { server } of [one, other]) list(server, createProfile(server, 'Night', 'both'));
  const [night] = EventMonitoringStore.getProfiles();
  if (night) EventMonitoringActions.setActiveProfile(night);
  ServerActions.performLogout(one.server, ServerLoginTypes.none);
  // After the log-out and this empty list, neither recorder reports "Night" any longer. The choice
  // of the user has to survive that.
  list(other.server);
  for (const { server } of [one, other]) ServiceActions.disableService(server.service);
  // The profile itself is gone while its name is still known, so callers must reckon with a
  // running name that has no profile.
  expect([EventMonitoringStore.getActiveProfile(), EventMonitoringStore.getActiveProfileName()]).toEqual([
    undefined,
    'Night',
  ]);
  for (const { server } of [one, other]) ServerActions.disableServer(server);
  expect(EventMonitoringStore.isReceiving()).toBe(false);
  for (const { server } of [one, other]) {
    ServerActions.enableServer(server);
    list(server, createProfile(server, 'Night', 'both'));
  }
  expect(EventMonitoringStore.isReceiving()).toBe(true);
  // The other web service has reported the profile too, so the first deletion does not end it; the
  // second one below does.
  ServiceActions.deleteService(one.server.service);
  expect(EventMonitoringStore.getActiveProfileName()).toBe('Night');
  ServiceActions.deleteService(other.server.service);
  expect(EventMonitoringStore.getActiveProfileName()).toBe(undefined);
});

test('a profile that gets another name runs on, with all that it has shown, also when that is while nobody looks', () => {
  const { server } = listRecorder(addService('http://one.test/'));
  // Only the name changes from list to list. The link id stays "link", which is what lets the
  // store recognise the profile under its new name.
  const listAs = (name: string) => list(server, createProfile(server, name, 'both'));
  const raise = (sourceId: string) => {
    const event = new KZWEB2.EventMonitorLinkEvent(EventMonitoringStore.getLink('link'), sourceId);
    EventMonitoringActions.addReceivedEvents({ events: [event], time: new Date() });
  };
  const getNames = () => [
    EventMonitoringStore.getActiveProfileName(),
    ...EventMonitoringStore.getReceivedEvents().map(({ event }) => event.eventLink?.profile?.name),
  ];
  const restart = (document: StoredDocument) => {
    forgetRun();
    EventMonitoringActions.loadStorageData(document);
    listRecorder(server.service);
  };

  restart({ activeProfileName: 'Night' }); // as earlier versions have stored it
  // The old document holds just a name and no link to recognise the profile by. It must be listed
  // once under that name before a new name can be followed.
  listAs('Night');
  raise('1');
  listAs('Late');
  expect(getNames()).toEqual(['Late', 'Late']);
  expect(EventMonitoringStore.getActiveEvent('picture')?.eventLink?.profile?.name).toBe('Late');
  // An event raised after the change must carry the new name as well: the running name and two
  // events make three entries.
  raise('2');
  expect(getNames()).toEqual(['Late', 'Late', 'Late']);

  // This time the name changes between storing and the first list, so the profile has to be
  // recognised from the document alone.
  restart(EventMonitoringStore.toStorageData());
  listAs('Later');
  expect(getNames()).toEqual(['Later', 'Later', 'Later']);
  expect(EventMonitoringStore.isReceiving()).toBe(true);
});

test.each([
  {
    end: 'the user deletes its web service',
    act: ({ service }: KZWEB2.Server) => ServiceActions.deleteService(service),
  },
  {
    end: 'somebody else has logged in there',
    act: (server: KZWEB2.Server) => logIn(server, 'ben'),
  },
])('a restart leaves unread events with their times, those of a recorder until $end', ({ act }) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { server: first, camera } = listRecorder(addService('http://one.test/'));
  const sites = [first, listRecorder(addService('http://two.test/')).server] as const;
  for (const server of sites) logIn(server, 'ann');
  const lead = 300_000;
  // Only the first site gets a known clock, five minutes ahead. The second has told nothing, so
  // its times stay as they are.
  seeLive(camera(0), lead);
  // With the slug as link id, each site has its own link in the shared profile, and the events
  // below can be traced to their site.
  const listSite = (server: KZWEB2.Server) =>
    list(server, createProfile(server, 'Night', 'both', server.service.slug));
  sites.forEach(listSite);
  const [night] = EventMonitoringStore.getProfiles();
  if (!night) throw new Error('A profile was expected.');
  EventMonitoringActions.setActiveProfile(night);
  const times = [3, 2].map((hours) => new Date(Date.now() - hours * 3_600_000));
  times.forEach((time, index) => {
    const events = ['read', 'unread'].map((id) => new KZWEB2.EventMonitorLinkEvent(night.events[index], id));
    EventMonitoringActions.addReceivedEvents({ events, time });
    // The first event of each pair is marked as read, so just the one named "unread" may come back
    // after the restart.
    EventMonitoringActions.readEvents(events.slice(0, 1));
  });
  const restart = () => {
    // The detour through JSON turns dates into text, as real storage does, so the store has to
    // make dates of them again.
    const stored: StoredDocument = JSON.parse(JSON.stringify(EventMonitoringStore.toStorageData()));
    // Logging out takes the place of forgetting the run here, because the clock leads outlive a
    // log-out and are still needed.
    for (const server of sites) ServerActions.performLogout(server, ServerLoginTypes.none);
    EventMonitoringActions.loadStorageData(stored);
  };
  const getEvents = () => {
    // The sites list their profiles again before each look. An event that was dropped must
    // therefore not return with the next list.
    sites.forEach(listSite);
    return EventMonitoringStore.getReceivedEvents().map(
      ({ event: { eventLink, sourceId }, ...received }) => ({
        site: eventLink?.guid,
        sourceId,
        ...received,
      }),
    );
  };
  const [one, two] = sites.map(({ service }, index) => {
    // Times are expected by the recorder's own clock. For the first site, an event of three hours
    // ago lies five minutes later, at two hours and 55 minutes ago; the second adds nothing.
    const time = new Date(Number(times[index]) + (index === 0 ? lead : 0));
    return { site: service.slug, sourceId: 'unread', from: time, time, acknowledged: false };
  });
  // Restarting twice in a row stores events that still wait for their recorder, and they must not
  // be lost on the way.
  restart();
  restart(); // before any recorder has answered
  // The lead is ten minutes from now on, but the expected time was fixed with five: a clock that
  // is set later must not move old events.
  seeLive(camera(0), 2 * lead); // somebody has set its clock
  for (const server of sites) {
    // Asking for another user does not drop the events yet. It is the name that finally logs in
    // that decides, and that is "ann" again.
    ServerActions.changeUser([getServerKey(server)]); // with a name that is mistyped at first
    logIn(server, 'ann');
  }
  expect(getEvents()).toEqual([one, two]);
  act(sites[0]);
  // The event of the second site stays, whichever way the first one has ended.
  expect(getEvents()).toEqual([two]);
  restart();
  act(sites[1]);
  expect(getEvents()).toEqual([]);
});

test.each([
  { list: 'a list of events', showsEventsList: true },
  { list: 'no list of events', showsEventsList: false },
])('an event that the user opens lasts its full time from then on, with $list', ({ showsEventsList }) => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const { server } = listRecorder(addService('http://one.test/'));
  const profile = createProfile(server, 'Night', 'both');
  profile.showEventsList = showsEventsList;
  for (const link of profile.events) link.timeout = 15;
  list(server, profile);
  const [night] = EventMonitoringStore.getProfiles();
  if (!night) throw new Error('A profile was expected.');
  const createEvent = () => new KZWEB2.EventMonitorLinkEvent(night.events[0], '1');
  EventMonitoringActions.setActiveProfile(night);
  EventMonitoringActions.addReceivedEvents({ events: [createEvent()], time: new Date() });

  const isShownAt = (seconds: number) => {
    // The time is set before old events are ended, so the store judges them by the moment asked
    // for. The moments must be asked for in rising order, since an ended event does not come back.
    vi.setSystemTime(seconds * 1000);
    EventMonitoringActions.endOldEvents();
    return EventMonitoringStore.getActiveEvent('picture') !== undefined;
  };
  expect(isShownAt(14)).toBe(true);
  const onChange = vi.fn();
  // Listening starts after the first check, so the call that is expected below can come only from
  // opening the event.
  onTestFinished(EventMonitoringStore.listen(onChange));
  EventMonitoringActions.openEvent({ event: createEvent(), time: new Date(0) });
  expect(onChange).toHaveBeenCalled();
  // Opened at second 14, the event lasts 15 seconds from there, until 29: still shown at 28, gone
  // at 30. Counted from its arrival at 0, it would have ended at 15.
  expect([28, 30].map(isShownAt)).toEqual([true, false]);
});

test('an alarm that somebody has to clear by hand stays until they do, long after the time of others is over', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  onTestFinished(() => void vi.useRealTimers());
  const { server } = listRecorder(addService('http://one.test/'));
  const profile = createProfile(server, 'Night', 'both');
  profile.showEventsList = true;
  // The timeout is set along with the need to confirm, so the test shows that the latter wins.
  for (const link of profile.events) Object.assign(link, { timeout: 15, confirm: true });
  list(server, profile);
  const [night] = EventMonitoringStore.getProfiles();
  if (!night) throw new Error('A profile was expected.');
  EventMonitoringActions.setActiveProfile(night);
  const alarm = new KZWEB2.EventMonitorLinkEvent(night.events[0], '1');
  EventMonitoringActions.addReceivedEvents({ events: [alarm], time: new Date() });

  // An hour is 240 times the timeout of 15 seconds.
  vi.setSystemTime(3_600_000);
  EventMonitoringActions.endOldEvents();
  expect(EventMonitoringStore.getReceivedEvents()).toMatchObject([{ event: alarm, acknowledged: false }]);
  expect(EventMonitoringStore.getActiveEvent('picture')).toBe(alarm);
  // Deleting stands for the user clearing the alarm, the one thing here that ends it.
  EventMonitoringActions.deleteReceivedEvent(alarm);
  expect(EventMonitoringStore.getReceivedEvents()).toEqual([]);
});

// A document without "playing" goes on playing, while a value of the wrong type is not taken for a
// yes: "yes" gives false, and the number 5 gives no name.
test.each([
  { document: { activeProfileName: 'Night' }, name: 'Night', isPlaying: true },
  { document: { activeProfileName: 'Night', playing: false }, name: 'Night', isPlaying: false },
  { document: { activeProfileName: 5, playing: 'yes' }, name: undefined, isPlaying: false },
])('the next start goes on with $document', ({ document, name, isPlaying }) => {
  EventMonitoringActions.loadStorageData(document);
  expect([EventMonitoringStore.getActiveProfileName(), EventMonitoringStore.isPlaying()]).toEqual([
    name,
    isPlaying,
  ]);
  // What is written back is the boolean that was settled on, not the odd value that was read.
  expect(EventMonitoringStore.toStorageData()).toMatchObject({ playing: isPlaying });
});
