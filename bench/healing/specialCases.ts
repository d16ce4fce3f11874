import { setTimeout as sleep } from 'node:timers/promises';
import type { DemoService } from '../../demo/DemoService';
import { deviceIds } from '../../demo/site/depot/securityDevices';
import type { Answer } from '../../demo/steering';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Case } from './Case';
import { type ClientName, DEPOT, OLD_MILL } from './clients';
import { expectRequest, FAULT_TIME } from './pathCases';
import { PICTURE_DELAY } from './Visit';

/** Milliseconds. */
const SPELL = 4000;

/** The web service alone fails, and not the files of the page that it may serve. */
async function failWholly(demo: DemoService, answer: Answer, time: number): Promise<void> {
  const paths = Object.values(urls);
  for (const path of paths) demo.answer(path, answer);
  demo.disturbStreams('cut');
  await sleep(time);
  for (const path of paths) demo.release(path);
  demo.delay(urls.video, PICTURE_DELAY);
}

const inSpells =
  (answer: Answer) =>
  async (demo: DemoService): Promise<void> => {
    for (let spell = 0; spell < 4; spell++) {
      if (spell > 0) await sleep(SPELL);
      await failWholly(demo, answer, SPELL);
    }
  };

type Disturb = Case['disturb'];

const disturbances: Record<string, { disturb: Disturb; moments: readonly Case['moment'][] }> = {
  // If this leaves a trace, the others prove nothing.
  'nothing at all': { moments: ['start', { page: 'Live' }], disturb: async () => {} },
  'a recorder restarts': {
    moments: [{ page: 'Live' }],
    async disturb(demo) {
      demo.refuseLogins(OLD_MILL, 500);
      demo.endSessions();
      await expectRequest(demo, { path: urls.login, action: '' });
      await sleep(FAULT_TIME);
      demo.refuseLogins(OLD_MILL);
    },
  },
  'a recorder is away': {
    moments: ['start'],
    async disturb(demo) {
      demo.refuseLogins(OLD_MILL, 500);
      await sleep(FAULT_TIME);
      demo.refuseLogins(OLD_MILL);
    },
  },
  ...Object.fromEntries(
    Object.entries({ 'the first recorder': DEPOT, 'the second recorder': OLD_MILL }).map(
      ([whose, recorder]) => [
        `one empty list of the cameras of ${whose}`,
        {
          moments: ['start'],
          async disturb(demo: DemoService) {
            demo.answerOne({ path: urls.getCameraList, recorder }, { lists: 'empty' });
          },
        },
      ],
    ),
  ),
  'half a list of recorders': {
    moments: ['start', { page: 'Live' }],
    async disturb(demo) {
      demo.answer(urls.getServerList, { lists: 'half' });
      await sleep(FAULT_TIME);
      demo.release(urls.getServerList);
    },
  },
  'a security device is off the list': {
    moments: ['start', { page: 'Live' }],
    async disturb(demo) {
      demo.setDevice(DEPOT, deviceIds.burglarAlarm, { isListed: false });
      await sleep(7000);
      demo.setDevice(DEPOT, deviceIds.burglarAlarm, { isListed: true });
    },
  },
  'a silent web service': {
    moments: ['start', { page: 'Live' }],
    disturb: (demo) => failWholly(demo, { fault: 'silence' }, FAULT_TIME),
  },
  'a web service that cuts connections': {
    moments: ['start'],
    disturb: (demo) => failWholly(demo, { fault: 'drop' }, FAULT_TIME),
  },
  'no network': {
    moments: [{ page: 'Live' }],
    async disturb(demo) {
      demo.setOffline(true);
      await sleep(FAULT_TIME);
      demo.setOffline(false);
    },
  },
  'a web service that fails in spells': {
    moments: ['start', { page: 'Live' }],
    disturb: inSpells({ status: 500 }),
  },
  'a web service that cuts connections in spells': {
    moments: ['start', { page: 'Live' }],
    disturb: inSpells({ fault: 'drop' }),
  },
};

/** What goes wrong with more than one path, or only once. */
export const createSpecialCases = (client: ClientName): Case[] =>
  Object.entries(disturbances).flatMap(([name, { disturb, moments }]) =>
    moments.map((moment) => ({ client, name, moment, disturb })),
  );
