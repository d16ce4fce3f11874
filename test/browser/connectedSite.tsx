import { StrictMode } from 'react';
import { expect, onTestFinished } from 'vitest';
import type { DemoOptions, LoggedRequest } from '../../demo/steering';
import { runLater } from '../../www/scripts/ovra.app.bundle/libs/flux/runLater';
import { followDeviceNetwork } from '../../www/scripts/ovra.app.bundle/monitors/followDeviceNetwork';
import { followRunState } from '../../www/scripts/ovra.app.bundle/monitors/followRunState';
import { ServerKeepAlive } from '../../www/scripts/ovra.app.bundle/monitors/ServerKeepAlive';
import { ServiceKeepAlive } from '../../www/scripts/ovra.app.bundle/monitors/ServiceKeepAlive';
import { StatusPoll } from '../../www/scripts/ovra.app.bundle/monitors/StatusPoll';
import { RuntimeInitializer } from '../../www/scripts/ovra.app.bundle/monitors/startup/RuntimeInitializer';
import APIFetchStore from '../../www/scripts/ovra.app.bundle/stores/APIFetchStore';
import SecurityIntegrationsStore from '../../www/scripts/ovra.app.bundle/stores/SecurityIntegrationsStore';
import ServerStore from '../../www/scripts/ovra.app.bundle/stores/ServerStore';
import ServiceStore from '../../www/scripts/ovra.app.bundle/stores/ServiceStore';
import StartupStore from '../../www/scripts/ovra.app.bundle/stores/StartupStore';
import { addService } from './addService';
import { startDemo } from './demo';
import { startFakePhone } from './fakePhone';
import { auth, serverDefaults } from './operator';
import { render } from './render';
import { stopPolls } from './stopPolls';

/**
 * A phone that is connected to a demo web service, with all that keeps it so. It logs in as the operator wherever it
 * can, unless told to leave that to the web service. Polls and clocks wait for `vi.advanceTimersByTime`.
 */
export async function connectSite(
  { recorders = ['northGate'], ...options }: DemoOptions = {},
  { useCredentials = true } = {},
) {
  const countSteps = stopPolls();
  const phone = startFakePhone();
  const demo = await startDemo({ recorders, ...options });
  const service = addService(demo.url, { auth, serverDefaults: { ...serverDefaults, useCredentials } });
  onTestFinished(followRunState());
  onTestFinished(followDeviceNetwork());
  const { unmount } = render(
    <>
      <StrictMode>
        <RuntimeInitializer />
      </StrictMode>
      <ServerKeepAlive />
      <ServiceKeepAlive />
      <StatusPoll />
    </>,
  );

  /** What was asked since the last look, each as a line such as "POST login.web" or "verify". */
  const takeRequests = async () => {
    const requests = await demo.requests();
    await demo.forgetRequests();
    return requests.filter(({ method }) => method !== 'OPTIONS').map(describe);
  };
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(recorders.length);
  await calmDown();
  await takeRequests();
  return { phone, demo, service, unmount, takeRequests, countSteps };
}

const describe = ({ method, path, query }: LoggedRequest) =>
  new URLSearchParams(query).get('action') ?? `${method} ${path}`;

/** Lets everything happen that was put off to a later turn. */
export const nextTurn = () => new Promise<void>((resolve) => queueMicrotask(() => runLater(resolve)));

/** Waits until no refresh and no recorded call is under way, and none is about to begin. */
export async function calmDown(): Promise<void> {
  const getBusy = () => {
    const devices = SecurityIntegrationsStore.getAllDevices();
    const sources = [...ServiceStore.getServices(), ...ServerStore.getServers(), ...devices];
    return sources.flatMap((source) =>
      Object.entries(APIFetchStore.getAPIFetchStates(source) ?? {})
        .filter(([name, state]) => state === 'started' || name === 'isRefreshing')
        .map(([name]) => `${source.name}: ${name}`),
    );
  };
  const getBusyForTwoTurns = async () => {
    await nextTurn();
    const before = getBusy();
    await nextTurn(); // what the end of a call leads to begins only now
    return [...before, ...getBusy()];
  };
  await expect.poll(getBusyForTwoTurns).toEqual([]);
}
