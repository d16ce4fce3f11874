import { setTimeout as sleep } from 'node:timers/promises';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';
import type { Visit } from './Visit';
import { findLongest, watchMainThread } from './watchMainThread';

/** Milliseconds in which every list that is on the screen has been renewed. */
const RENEWAL_TIME = 95_000;

/** Each campus has one. */
const RENAMED = 'Library Side Entrance';

type ServerList = { list: { id: number }[] };

/** What the main thread does while nobody touches the list and all its cameras are asked for again. */
export async function measureRenewal({
  devTools,
  installation: { demo },
  recorders,
}: Visit): Promise<Figure[]> {
  const renew = async (change?: () => void) => {
    demo.forgetRequests();
    change?.();
    const longest = findLongest(await watchMainThread(devTools, () => sleep(RENEWAL_TIME)));
    return { longest, asked: demo.requests(urls.getCameraList).length };
  };
  const same = await renew();
  const { list } = (await (await fetch(demo.url + urls.getServerList)).json()) as ServerList;
  const [{ id } = { id: 0 }] = list;
  const changed = await renew(() => demo.changeItem(id, 'cameras', RENAMED, { name: 'Lobby' }));
  return [
    {
      name: 'longest task while 5,000 cameras are renewed that are as before',
      value: same.longest,
      limit: 16,
      unit: 'ms',
      beside: `${same.asked} of ${recorders.length} recorders asked`,
    },
    {
      // All cameras are stored in one document, which is written anew.
      name: 'longest task while one of them has another name',
      value: changed.longest,
      limit: 80,
      unit: 'ms',
      beside: `${changed.asked} of ${recorders.length} recorders asked`,
    },
  ];
}
