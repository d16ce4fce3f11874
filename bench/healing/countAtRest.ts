import { setTimeout as sleep } from 'node:timers/promises';
import type { DemoService } from '../../demo/DemoService';
import { urls } from '../../www/scripts/api-v2/head/urls';

/** Milliseconds after which a start has made sure of all lists that were empty, and the client is at rest. */
export const SETTLING_TIME = 60_000;

/** How many requests the open page of a client that has just started sends in a minute at rest, without those for pictures. */
export async function countAtRest(demo: DemoService): Promise<number> {
  await sleep(SETTLING_TIME);
  demo.forgetRequests();
  await sleep(60_000);
  return demo.requests().filter(({ path }) => path !== urls.video).length;
}
