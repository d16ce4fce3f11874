import { setTimeout as sleep } from 'node:timers/promises';
import type { DemoService } from '../../demo/DemoService';
import { deviceIds } from '../../demo/site/depot/securityDevices';
import type { Answer } from '../../demo/steering';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Case } from './Case';
import { type ClientName, DEPOT, OLD_MILL } from './clients';
import { expectRequest } from './pathCases';
import { PICTURE_DELAY } from './Visit';

/** The web service alone fails, and not the files of the page that it may serve. */
async function failWholly(demo: DemoService, answer: Answer, wait: () => Promise<unknown>): Promise<void> {
  const paths = Object.values(urls);
  for (const path of paths) demo.answer(path, answer);
  demo.disturbStreams('cut');
  await wait();
  for (const path of paths) demo.release(path);
  demo.delay(urls.video, PICTURE_DELAY);
}

/** Each fails for so many milliseconds, and then works for as long. */
const SPELLS = { count: 4, time: 5000 };

const inSpells =
  (answer: Answer): Case['disturb'] =>
  async (demo) => {
    for (let spell = 0; spell < SPELLS.count; spell++) {
      await failWholly(demo, answer, () => sleep(SPELLS.time));
      await sleep(SPELLS.time);
    }
  };

const emptyListOf =
  (recorder: number): Case['disturb'] =>
  async (demo) =>
    demo.answerOne({ path: urls.getCameraList, recorder }, { lists: 'empty' });

const disturbances = {
  // If this leaves a trace, the others prove nothing.
  'nothing at all': async () => {},
  async 'a recorder restarts'(demo, wait) {
    const isMet = expectRequest(demo, { path: urls.login, action: '' });
    demo.refuseLogins(OLD_MILL, 500);
    demo.endSessions();
    await isMet;
    await wait();
    demo.refuseLogins(OLD_MILL);
  },
  'an empty camera list of the first recorder': emptyListOf(DEPOT),
  'an empty camera list of the second recorder': emptyListOf(OLD_MILL),
  // Half of the list would have both recorders that are looked at, and lack those that hang.
  async 'a list with the first recorder alone'(demo, wait) {
    const isMet = expectRequest(demo, { path: urls.getServerList, action: '' });
    demo.answer(urls.getServerList, { lists: 'first' });
    await isMet;
    await wait();
    demo.release(urls.getServerList);
  },
  async 'a security device off the list'(demo, wait) {
    const isMet = expectRequest(demo, { path: urls.securityIntegrationDevices, action: '' });
    demo.setDevice(DEPOT, deviceIds.burglarAlarm, { isListed: false });
    await isMet;
    await wait();
    demo.setDevice(DEPOT, deviceIds.burglarAlarm, { isListed: true });
  },
  'a silent web service': (demo, wait) => failWholly(demo, { fault: 'silence' }, wait),
  'a web service that fails in spells': inSpells({ status: 500 }),
  'a web service that cuts connections in spells': inSpells({ fault: 'drop' }),
  async 'no network'(demo, wait) {
    demo.setOffline(true);
    await wait();
    demo.setOffline(false);
  },
} satisfies Record<string, Case['disturb']>;

const RUNNING = { page: 'Live' };

function momentsOf(client: ClientName, name: string): Case['moment'][] {
  if (name.startsWith('an empty camera list')) return ['start']; // which alone asks for it
  if (name === 'no network' && client === 'browser') return [RUNNING]; // the web service serves the page itself
  return ['start', RUNNING];
}

/** What goes wrong with more than one path, or only once. */
export const createSpecialCases = (client: ClientName): Case[] =>
  Object.entries(disturbances).flatMap(([name, disturb]) =>
    momentsOf(client, name).map((moment) => ({ client, name, moment, disturb })),
  );
