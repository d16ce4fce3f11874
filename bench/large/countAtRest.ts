import { setTimeout as sleep } from 'node:timers/promises';
import { countBy } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';

const MINUTE = 60_000;

/**
 * What a client asks for while nobody touches it, beside the pictures of the cameras that it shows.
 *
 * @param due how often it has to ask about each recorder
 */
export async function countAtRest(
  where: string,
  due: number,
  sites: Record<'small' | 'large', DemoService>,
  recorders: number,
): Promise<Figure> {
  for (const demo of Object.values(sites)) demo.forgetRequests();
  await sleep(MINUTE);
  const list = (demo: DemoService) => demo.requests().filter(({ path }) => path !== urls.video);
  const asked = list(sites.large);
  const most = Object.entries(countBy(asked, ({ path }) => path)).toSorted(
    ([, one], [, other]) => other - one,
  );
  return {
    name: `requests in a minute at rest for each recorder, on a ${where}`,
    value: asked.length / recorders,
    limit: due,
    unit: '',
    beside: `${most
      .slice(0, 5)
      .map(([path, count]) => `${count} × ${path}`)
      .join(', ')}; small site ${list(sites.small).length} in all`,
  };
}
