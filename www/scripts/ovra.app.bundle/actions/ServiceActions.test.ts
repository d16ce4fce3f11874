import { expect, test } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import ServiceActions from './ServiceActions';

const { fetchServersSuccess, fetchServersError } = ServiceActions;

async function startService() {
  const demo = await startDemo({ recorders: ['northGate', 'warehouse'] });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  return { demo, service };
}

test('the recorders behind a web service arrive, and a failure is told', async () => {
  const { demo, service } = await startService();

  const fetched = nextAction(fetchServersSuccess, fetchServersError);
  ServiceActions.fetchServers(service);
  expect(await fetched).toMatchObject({
    id: fetchServersSuccess.id,
    payload: { service, servers: [{ name: 'North Gate' }, { name: 'Warehouse' }] },
  });

  await demo.answer(KZWEB2.urls.getServerList, { fault: 'drop' });
  const failed = nextAction(fetchServersSuccess, fetchServersError);
  ServiceActions.fetchServers(service);
  expect(await failed).toEqual({ id: fetchServersError.id, payload: service });
});

const endings = {
  disabled: (service: KZWEB2.Service) => ServiceActions.disableService(service),
  deleted: (service: KZWEB2.Service) => ServiceActions.deleteService(service),
  changed: (service: KZWEB2.Service) => ServiceActions.setUserData({ service, userData: { name: 'Depot' } }),
};

test.each(['disabled', 'deleted', 'changed'] as const)(
  'a phone logs out of a web service that is %s, a browser does not',
  async (ending) => {
    const { demo, service } = await startService();
    service.auth.token = 'T-1';

    endings[ending](service);
    startFakePhone();
    endings[ending](service);

    expect(service.auth.isAuthenticated()).toBe(false);
    await expect.poll(() => demo.requests(KZWEB2.urls.authLogout)).toHaveLength(1);
  },
);
