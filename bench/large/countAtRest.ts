import { setTimeout as sleep } from 'node:timers/promises';
import { countBy } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import type { Figure } from '../Figure';

const MINUTE = 60_000;

/**
 * What a client asks for while nobody touches it.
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
  const asked = sites.large.requests();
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
      .join(', ')}; small site ${sites.small.requests().length} in all`,
  };
}
