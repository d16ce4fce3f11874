import type { DemoOptions } from '../../demo/steering';
import * as KZWEB2 from '../../www/scripts/api-v2';
import { resultsOf } from './answerOf';
import { startDemo } from './demo';

/** A demo web service for the running test, and somebody who may configure it. */
export async function startAdministration(options?: DemoOptions) {
  const demo = await startDemo(options);
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  const { config } = service;
  const logIn = (username = 'admin', password = 'service') =>
    resultsOf((callback) => config.getAuthorization(callback, username, password));
  await logIn();
  return { demo, service, config, logIn };
}
