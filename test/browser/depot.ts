import { audioIds } from '../../demo/site/depot/audioAndTriggers';
import { cameraIds } from '../../demo/site/depot/cameras';
import type { DemoOptions } from '../../demo/steering';
import * as KZWEB2 from '../../www/scripts/api-v2';
import { answerOf, resultsOf } from './answerOf';
import { startDemo } from './demo';

/**
 * A demo web service for the running test, with the depot as a client knows it after its start. Unless `anyOrigin`
 * is set, an old version is reached on the cross-site roads.
 */
export async function startDepot(options: DemoOptions = {}) {
  const demo = await startDemo(options);
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = options.anyOrigin ?? false;
  service.csrf = true;
  await answerOf((callback) => service.version(callback));
  await answerOf((callback) => service.getResourceKey(callback));
  const depot = new KZWEB2.Server(service, 'Harbour Depot', '2', false);

  /** A camera as the recorder lists it now. */
  const fetchCamera = async (name: keyof typeof cameraIds) => {
    const [, cameras] = await answerOf<[KZWEB2.ResponseStatus, KZWEB2.Camera[]?, KZWEB2.Server?]>(
      (callback) => depot.getCameras(callback),
    );
    const camera = cameras?.find(({ id }) => `${id}` === `${cameraIds[name]}`);
    if (!camera) throw new Error(`The depot has no ${name}.`);
    return camera;
  };

  /** A microphone or speaker as the recorder lists it now. */
  const fetchAudioDevice = async (name: keyof typeof audioIds) => {
    const [devices] = await resultsOf<[KZWEB2.AudioDevice[]]>((callback) => depot.getAudioDevices(callback));
    const device = devices.find(({ id }) => `${id}` === `${audioIds[name]}`);
    if (!device) throw new Error(`The depot has no ${name}.`);
    return device;
  };

  /** The requests of a path so far, each as a line such as "POST s=2&camera=7". */
  const sentTo = async (path: string) =>
    (await demo.requests(path)).map(({ method, query, form }) => {
      const fields = [...query, ...form].map((field) => field.join('='));
      return `${method} ${fields.join('&')}`;
    });
  return { demo, service, depot, fetchCamera, fetchAudioDevice, sentTo };
}

/** The start and the end of some minutes that the depot has recorded not long ago. */
export function recordedMinutes(minutes: number): [start: Date, end: Date] {
  const start = new Date().setUTCMinutes(-minutes - 60, 0, 0);
  return [new Date(start), new Date(start + minutes * 60_000)];
}
