import { onTestFinished } from 'vitest';
import { frameRateOfTraits } from '../../../demo/clips/h264Traits';
import type { DemoOptions } from '../../../demo/steering';
import { type Demo, startDemo } from '../../../test/browser/demo';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { Camera } from '../page/sources';
import { PATIENCE } from '../tuning';

export { frameNumberAt } from '../../../demo/frameNumbers';
export { render } from '../../../test/browser/render';
export { setHidden } from '../../../test/browser/setHidden';
export { type Demo, urls };

export const FRAME_RATE = 15;

/** A demo web service for the running test, logged in to the recorder whose frames are numbered. */
export async function startTestRoom(options: DemoOptions = {}) {
  const demo = await startDemo({ recorders: ['testRoom'], anyOrigin: true, ...options });
  // The host name of the test page, else the archive's cookie would be a third party's.
  const host = demo.url.replace('127.0.0.1', location.hostname);
  const logIn = async (): Promise<string> => {
    const body = new URLSearchParams({ s: '20', u: 'tester', p: 'pattern' });
    return (await (await fetch(host + urls.login, { method: 'POST', body })).json()).sessionId;
  };
  const session = await logIn();
  const fps = frameRateOfTraits(options.h264);
  const camera = (id = 1): Camera => ({ host, session, id, fps, width: 640, height: 360 });
  return { demo, host, session, camera, logIn };
}

/** The fields of the requests that a path has had. */
export const fieldsAskedOf = async (demo: Demo, path: string): Promise<Record<string, string>[]> =>
  (await demo.requests(path)).map(({ query }) => Object.fromEntries(query));

/** Lets the streams of the running test give up sooner. */
export function shortenPatience(shorter: Partial<typeof PATIENCE>): void {
  const usual = { ...PATIENCE };
  Object.assign(PATIENCE, shorter);
  onTestFinished(() => void Object.assign(PATIENCE, usual));
}
