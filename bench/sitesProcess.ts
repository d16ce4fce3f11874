/** Several demo web services in a process of their own, which tells where they are and what recorders they have. */
import { DemoService } from '../demo/DemoService';
import type { KnownSite } from './KnownSite';

/** Milliseconds that every answer takes: over a phone's network, from a recorder that is asked in turn. */
const LATENCY = 250;

const [services, recorders] = process.argv.slice(2).map(Number);

const sites = Array.from({ length: services ?? 1 }, async (): Promise<KnownSite> => {
  const demo = await DemoService.start({ recorders: Array<'northGate'>(recorders ?? 1).fill('northGate') });
  const reply = await fetch(`${demo.url}serverlist.web?output=json`);
  const { list } = (await reply.json()) as { list: { id: number }[] };
  demo.delay('*', LATENCY);
  return { url: demo.url, recorders: list.map(({ id }) => `${id}`) };
});
process.send?.(await Promise.all(sites));
