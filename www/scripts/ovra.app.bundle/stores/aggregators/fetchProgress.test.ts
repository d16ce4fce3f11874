import { expect, test } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import ServerActions from '../../actions/ServerActions';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import StartupStore from '../StartupStore';
import { getFetchProgress } from './fetchProgress';
import { isCameraExpected } from './liveCameras';

test('nothing is missing from a web service whose recorders are all off, which the start leaves alone', async () => {
  const demo = await startDemo({ recorders: ['warehouse'] });
  await startApplication({
    ...withServices({ url: demo.url }),
    servers: { servers: [{ serverKey: 'web1/12/', enabled: false, loginType: ServerLoginTypes.none }] },
  });
  await expect.poll(StartupStore.isComplete).toBe(true);
  expect(getFetchProgress(ServerActions.fetchCameras, 'all')).toEqual({ state: 'complete' });
  expect(isCameraExpected(0)).toBe(false); // the live page would wait for ever
});
