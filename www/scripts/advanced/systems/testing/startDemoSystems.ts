/*
 * Starts a demo web service, fetches its resource key and then its servers, and turns each server
 * into a system record. The records are published as a retrieved list and handed back unloaded, so
 * that a test decides itself when to load or connect them.
 */
import { onTestFinished } from 'vitest';
import type { DemoOptions } from '../../../../../demo/steering';
import { answerOf, resultsOf } from '../../../../../test/browser/answerOf';
import { startDemo } from '../../../../../test/browser/demo';
import * as KZWEB2 from '../../../api-v2';
import { publish } from '../../core/bus';
import { state } from '../../state/state';
import { createSystem } from '../createSystem';

/** The systems of a demo web service, which nobody has loaded yet. The shared state has them until the test ends. */
export async function startDemoSystems(options: DemoOptions) {
  const demo = await startDemo({ anyOrigin: true, ...options });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  service.csrf = true;
  await answerOf((callback) => service.getResourceKey(callback));
  const [servers] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  const systems = servers.map(createSystem);
  // Registered before the list is published, so the shared array is emptied even if the test fails
  // later.
  onTestFinished(() => {
    state.serversInfo.length = 0;
  });
  publish('serverListRetrieved', systems, systems);
  const [first, second] = systems;
  if (!first) throw new Error('The web service has no systems.');
  // With a single recorder, `second` is the same record as `first`.
  return { demo, service, first, second: second ?? first };
}
