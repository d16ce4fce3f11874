import { onTestFinished } from 'vitest';
import type { DemoOptions } from '../../demo/steering';
import type * as KZWEB2 from '../../www/scripts/api-v2';
import SearchActions, { type SearchRequest } from '../../www/scripts/ovra.app.bundle/actions/SearchActions';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import ServiceActions from '../../www/scripts/ovra.app.bundle/actions/ServiceActions';
import { RequestStatusTypes } from '../../www/scripts/ovra.app.bundle/libs/RequestStatusTypes';
import { ServerLoginTypes } from '../../www/scripts/ovra.app.bundle/types/ServerLoginTypes';
import { lookForService } from '../../www/scripts/ovra.app.bundle/utils/lookForService';
import { SearchManager } from '../../www/scripts/ovra.app.bundle/utils/managers/SearchManager';
import { addService } from './addService';
import { answerOf, resultsOf } from './answerOf';
import { startDemo } from './demo';
import { nextAction } from './nextAction';

/** A demo web service with one recorder that is open to all, as the application knows it after its start. */
export async function connectToDemo(options: DemoOptions) {
  const demo = await startDemo({ anyOrigin: true, ...options });
  // The host name of the test page, else the cloud archive's cookie would be a third party's.
  const url = demo.url.replace('127.0.0.1', location.hostname);
  const service = addService(url);
  service.ignoreXss = true;
  await lookForService(service);
  await answerOf((callback) => service.getResourceKey(callback));
  const [[server]] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  if (!server) throw new Error('There is no recorder.');
  ServiceActions.fetchServersSuccess(service, [server]);
  ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
  const [cameras] = await resultsOf<[KZWEB2.Camera[], KZWEB2.Server]>((done) => server.getCameras(done));
  ServerActions.fetchCamerasSuccess(server, cameras);
  return { demo, url, server, cameras };
}

/** Makes a real search that ends with the running test, and waits until it can be played. */
export async function searchRecordings(request: SearchRequest): Promise<void> {
  const manager = new SearchManager();
  onTestFinished(() => manager.cleanup());
  const answered = nextAction(SearchActions.searchRetrieved, SearchActions.searchFailed);
  SearchActions.getSearch(request);
  await answered;
  SearchActions.setSearchRequestState(RequestStatusTypes.succeeded);
}
