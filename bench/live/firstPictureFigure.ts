import { DemoService } from '../../demo/DemoService';
import { FIRST_PICTURE } from '../../test/node/built/firstScreen';
import { Chromium } from '../Chromium';
import type { Figure } from '../Figure';
import { readProbe } from '../start/Installation';
import {
  describeTiming,
  LATENCY,
  requestsTo,
  type Start,
  type TimedRequest,
  timeStarts,
  timeUnderWay,
} from '../start/timeStarts';
import { storeSite } from '../storeSite';
import { viewOf } from './testRooms';

const RUNS = 9;

type FirstPicture = { drawnAt: number; requests: TimedRequest[]; streams: TimedRequest[] };

const SEEN = `${FIRST_PICTURE}.then((drawnAt) => ({
  drawnAt,
  requests: performance.getEntriesByType('resource').map(({ name, startTime, duration }) => ({
    url: name,
    start: startTime,
    end: startTime + duration,
  })),
  streams,
}))`;

/** What the application itself adds to the time from the navigation to the first live picture, with a stored view. */
export async function measureFirstPicture(application: string): Promise<Figure> {
  const demo = await DemoService.start({ recorders: ['testRoom'] });
  const browser = await Chromium.start();
  const scripts = [storeSite(demo.url, viewOf(4)), await readProbe('live/streams')];
  try {
    demo.delay('*', LATENCY);
    const experiment = { browser, application, scripts, runs: RUNS, expression: SEEN };
    const { warm, cold } = await timeStarts(experiment, (seen: FirstPicture) => readStart(seen, demo.url));
    return {
      name: 'time to the first live picture beyond that of its requests',
      value: warm.own,
      limit: 300,
      unit: 'ms',
      beside: `${describeTiming(warm)}; new tab, empty cache: ${cold.own.toFixed()} ms`,
    };
  } finally {
    await browser.close();
    await demo.stop();
  }
}

/** What had no answer yet when the stream was opened, nobody has waited for. */
function readStart({ drawnAt, requests, streams }: FirstPicture, service: string): Start {
  const [stream] = streams; // in the order of their first messages
  if (!stream) throw new Error('The first picture came without a stream.');
  const answered = requestsTo(service, requests).filter(({ end }) => end <= stream.start);
  return { drawnAt, waited: timeUnderWay([...answered, stream], stream.end) };
}
