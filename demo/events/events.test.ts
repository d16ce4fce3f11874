import { createCanvas, loadImage } from '@napi-rs/canvas';
import { expect, onTestFinished, test, vi } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { motionBetween } from '../pictures/motion';
import { cameraIds } from '../site/depot/cameras';
import { deviceIds, sensorIds } from '../site/depot/securityDevices';
import { startService } from '../testing/startService';

const DEPOT = 2;

type Triggered = { guid: string; id: string; extraId: string };

/** A demo web service whose profiles can be checked. */
async function startWatch(options: Parameters<typeof startService>[0] = {}) {
  const started = await startService(options);
  const check = async (profile: string, duration: number, s: readonly (string | number)[] = [DEPOT]) => {
    const query = new URLSearchParams([...s.map((one) => ['s', `${one}`]), ['duration', `${duration}`]]);
    const { body } = await started.ask(`${urls.eventMonitoring}/${encodeURIComponent(profile)}?${query}`);
    return body as { success: boolean; triggeredEvents?: Triggered[] };
  };
  return { ...started, check };
}

test.each<{ source: string; act: (demo: Awaited<ReturnType<typeof startWatch>>) => unknown; message: string }>([
  {
    source: 'a soft trigger that a client switches on',
    act: async ({ get, post }) => {
      const { body } = await get('pushNotification');
      const switchOn = () => post('trigger', { s: DEPOT, tid: 1, state: 'on', key: (body as { key: string }).key });
      await switchOn();
      await switchOn(); // it is on already
    },
    message: 'The yard lights are on',
  },
  {
    source: 'a lock that is unlocked',
    act: ({ service }) =>
      service.setSensor(DEPOT, deviceIds.yardGates, sensorIds.mainGateLock, { status: [2] }),
    message: 'Listen to the yard: the main gate is unlocked',
  },
])('$source triggers its link, once', async ({ act, message }) => {
  const demo = await startWatch();
  demo.service.setNaturalEvents(false);
  await act(demo);
  const { body } = await demo.get('eventMonitoring', { s: DEPOT });
  const { profiles } = body as { profiles: { events: { guid: string; message: string }[] }[] };
  const link = profiles.flatMap(({ events }) => events).find((known) => known.message === message);
  const { triggeredEvents } = await demo.check('Day Watch', 5);
  expect(triggeredEvents?.map(({ guid }) => guid)).toEqual([link?.guid]);
});
