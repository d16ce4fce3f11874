import { sleep } from '@brinmoor/renderer/parts';
import type { Callback } from '../../../api-v2/request/call';
import type { Search } from '../../../api-v2/video/Search';
import { ask } from '../../systems/ask';

/** Milliseconds between two questions whether a search still plays, and after which nobody waits any more. */
const INTERVAL = 100;
const PATIENCE = 10_000;

/** The time at which a search stands, once the pause that it was asked for has reached it. */
export async function findRestingTime(search: Search): Promise<Date> {
  const signal = AbortSignal.timeout(PATIENCE);
  while (await learn<boolean>((callback) => search.playing(callback))) await sleep(INTERVAL, signal);
  return readTime(search);
}

/** The time at which a search stands now. */
export const readTime = (search: Search): Promise<Date> => learn((callback) => search.getTime(callback));

async function learn<Result>(operate: (callback: Callback<[Result]>) => void): Promise<Result> {
  const [, result] = (await ask<[Result]>('urgent', () => true, operate)) ?? [];
  if (result === undefined) throw new Error('The search is gone, or says nothing.');
  return result;
}
