/*
 * Runs the demo service and asks it, as a client would, which links of event monitoring were
 * triggered. Each test brings something about, by a request, by the service's own setters or by
 * moving the clock, and then checks a profile for the last seconds. The last test leaves out the
 * asking: a WebSocket gets the news of a rule by itself.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { PushNotificationClientType } from '../../www/scripts/api-v2/head/eventTypes';
import { securityIntegrationsSensorState as states } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { CLIP_HOUR } from '../clips/clips';
import { sightingsBetween } from '../pictures/figures';
import { motionBetween } from '../pictures/motion';
import { cameraIds } from '../site/depot/cameras';
import { deviceIds, sensorIds } from '../site/depot/securityDevices';
import { startService } from '../testing/startService';

/**
 * Recorder ids, which also serve as the session `s` in requests.
 */
const DEPOT = 2;
const WAREHOUSE = 12;
const CAMPUS = 30;

/**
 * A side that lies on another recorder is null, as the test of two recorders shows.
 */
type Link = { guid: string; message: string; source: object | null; target: object | null };
type Checked = { success: boolean; triggeredEvents?: { guid: string; id: string }[] };

type Demo = Awaited<ReturnType<typeof startWatch>>;

/** A demo web service whose profiles can be checked. */
async function startWatch(...options: Parameters<typeof startService>) {
  const started = await startService(...options);
  // Takes any number of sessions, and the duration in seconds: `check('Day Watch', 5, 2)` asks for
  // `Day%20Watch?s=2&duration=5`.
  const check = async (profile: string, duration: number, ...s: (string | number)[]) => {
    const query = [...s.map((session) => `s=${session}`), `duration=${duration}`].join('&');
    return (await started.ask(`${urls.eventMonitoring}/${encodeURIComponent(profile)}?${query}`))
      .body as Checked;
  };
  const listLinks = async (s: number): Promise<Link[]> => {
    const { body } = await started.get('eventMonitoring', { s });
    return (body as { profiles: { events: Link[] }[] }).profiles.flatMap(({ events }) => events);
  };
  return { ...started, check, listLinks };
}

/**
 * Fakes nothing but `Date`, so timers and sockets run on in real time. It has to be called within
 * a running test, which restores the clock when it finishes.
 */
function setClock(time: number): void {
  vi.useFakeTimers({ toFake: ['Date'], now: time });
  onTestFinished(() => void vi.useRealTimers());
}

// Each `act` does the same thing twice. The second time changes nothing, so it must not add
// another occurrence.
test.each<{ source: string; act: (demo: Demo) => unknown; profile: string; message: string }>([
  {
    source: 'a soft trigger that a client keeps on',
    act: async ({ get, post }) => {
      const { key } = (await get('pushNotification')).body as { key: string };
      for (const tid of [1, 1]) await post('trigger', { s: DEPOT, tid, state: 'on', key });
    },
    profile: 'Day Watch',
    message: 'The yard lights are on',
  },
  {
    source: 'a lock that is unlocked',
    act: ({ service }) => {
      const status = [states.unlocked];
      for (const alarm of [[], []])
        service.setSensor(DEPOT, deviceIds.yardGates, sensorIds.mainGateLock, { status, alarm });
    },
    profile: 'Day Watch',
    message: 'Listen to the yard: the main gate is unlocked',
  },
  {
    source: 'a lost picture of any camera',
    act: ({ service }) => {
      for (const loss of [true, true]) service.setCameraStatus(DEPOT, cameraIds.aisle, { loss });
    },
    profile: 'Night Watch',
    message: 'A camera has lost its picture',
  },
])('$source triggers its link, and only once', async ({ act, profile, message }) => {
  const demo = await startWatch();
  // Otherwise motion or the like could add links to the list that is compared as a whole.
  demo.service.setNaturalEvents(false);
  await act(demo);
  const link = (await demo.listLinks(DEPOT)).find((known) => known.message === message);
  const { triggeredEvents } = await demo.check(profile, 5, DEPOT);
  expect(triggeredEvents?.map(({ guid }) => guid)).toEqual([link?.guid]);
});

test('motion triggers its link when it begins, and is told again to whoever asks again', async () => {
  // Moves a motion of the clip's hour into the current one: if it starts 90 s after
  // `CLIP_HOUR.start`, `begins` is 90 s after the last full hour. The first motion of the hour is
  // skipped.
  const hour = Math.floor(Date.now() / CLIP_HOUR.duration) * CLIP_HOUR.duration;
  const [, motion] = motionBetween('gate', CLIP_HOUR.start, CLIP_HOUR.start + CLIP_HOUR.duration);
  if (!motion) throw new Error('Nobody comes to the gate.');
  const begins = hour + motion.start - CLIP_HOUR.start;
  setClock(begins - 1000);
  const { check } = await startWatch();
  const countAt = async (time: number, duration: number) => {
    vi.setSystemTime(time);
    return (await check('Night Watch', duration, DEPOT)).triggeredEvents?.length;
  };
  // With 2 s to look back, +900 reaches back to -1100 and +1900 to -100, so both include the
  // beginning. At +2900 the window opens at exactly +900, when the motion was first told of: a
  // count of 0 proves that the time noted is that of the beginning, not that of the asking.
  expect(await countAt(begins - 1, 2)).toBe(0);
  expect(await countAt(begins + 900, 2)).toBe(1);
  expect(await countAt(begins + 1900, 2)).toBe(1);
  expect(await countAt(begins + 2900, 2)).toBe(0);
});

test('each recorder tells its own side of a link between two, and nothing to a session that has ended', async () => {
  const { service, check, listLinks } = await startWatch({ recorders: ['warehouse', 'campus'] });
  // Both recorders hold this link under one guid. Only the warehouse knows its source, so a
  // trigger there is noted once, not once for each side.
  const [link] = await listLinks(CAMPUS);
  expect(link).toMatchObject({ source: null, target: { server: `${CAMPUS}` } });
  const other = (await listLinks(WAREHOUSE)).find(({ guid }) => guid === link?.guid);
  expect(other).toMatchObject({ source: { server: `${WAREHOUSE}` }, target: null });

  service.setNaturalEvents(false);
  service.setTrigger(WAREHOUSE, 3, true);
  expect(await check('Day Watch', 2, WAREHOUSE)).toMatchObject({
    triggeredEvents: [{ guid: link?.guid, id: '3' }],
  });
  // A session that is unknown gets an empty list, not an error.
  expect(await check('Day Watch', 2, '0x99')).toEqual({ success: true, triggeredEvents: [] });
});

test('a phone hears of a rule while nobody asks, and gets the frame once it is written', async () => {
  const noon = new Date().setHours(12, 0, 0, 0) - 24 * 3_600_000;
  const look = { scene: 'yard', width: 1920, height: 1080 } as const;
  const [seen] = sightingsBetween(look, 'person', noon, noon + 3_600_000);
  if (!seen) throw new Error('Nobody walks through the yard.');
  // The clock starts just before the sighting, so that the phone is registered and subscribed to
  // the rule by the time it happens.
  setClock(seen.time - 500);
  const { service, get, post } = await startWatch({ writingTime: 10_000 });
  // The token ties this socket to the client registered below with the same one.
  const phone = new WebSocket(`${service.url.replace('http', 'ws')}pushNetwork?token=yard-phone`);
  onTestFinished(() => phone.close());
  const told = new Promise<string>((resolve) => {
    phone.onmessage = ({ data }) => resolve(`${data}`);
  });
  const { body } = await post('pushNotification', {
    token: 'yard-phone',
    type: PushNotificationClientType.APNS,
  });
  await post('analyticRulePush', { clientId: (body as { id: string }).id, s: DEPOT, ruleId: 1 });

  vi.setSystemTime(seen.time + 200);
  const { left, top } = seen.box;
  // An outline starts at its left top corner, so this much shows whose it is.
  expect(await told).toContain(`POLYGON((${left} ${top}`);
  const askForFrame = async () => {
    const time = new Date(seen.time).toISOString();
    return (await get('searchSnapshot', { s: DEPOT, camera: cameraIds.yard, time, w: 320, h: 180 })).status;
  };
  // Only 200 ms have passed of the 10 s that `writingTime` allows for writing; at 10 s sharp the
  // frame is there.
  expect(await askForFrame()).toBe(404);
  vi.setSystemTime(seen.time + 10_000);
  expect(await askForFrame()).toBe(200);
});
