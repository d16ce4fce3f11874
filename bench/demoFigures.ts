/*
 * Takes two figures one after the other and hands each to `tell` as a promise. For the first, the
 * demo service runs in a child process and answers pictures over HTTP, and only the processor time
 * that the child reports counts, so the cost of asking stays out. For the second, `Pictures` runs
 * in this process, which measures itself for one watcher and then for five.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { Pictures } from '../demo/pictures/Pictures';
import { urls } from '../www/scripts/api-v2/head/urls';
import { begin } from './begin';
import type { Figure } from './Figure';
import type { Tell } from './runSections';

/** Measures the demo web service. */
export async function measureDemoFigures(tell: Tell): Promise<void> {
  await tell(measureStills());
  await tell(measureWatchers());
}

/** How many still pictures the demo web service answers for one second of processor time, whoever asks. */
async function measureStills(): Promise<Figure> {
  const demo = fork('bench/demoProcess.ts', { execArgv: ['--import', 'tsx'] });
  try {
    const [url] = await once(demo, 'message');
    const readProcessorTime = async (): Promise<number> => {
      // The child answers whatever it is sent, and its answers carry no mark, so only one question
      // may be open at a time.
      demo.send('how long?');
      const [seconds] = await once(demo, 'message');
      return seconds;
    };
    const cameras = await listPictures(url);
    for (const camera of cameras) await getPicture(camera); // the first one draws the backdrop
    begin();

    // The child's time counts from its start, so this reading takes start-up and warm-up out of
    // the result.
    const before = await readProcessorTime();
    const answered = 2000;
    for (let index = 0; index < answered; index += AT_ONCE) {
      // Wraps around the list: with 12 cameras, the round at index 10 asks for 10 and 11, then 0
      // to 7.
      const asked = Array.from(
        { length: AT_ONCE },
        (_, offset) => cameras[(index + offset) % cameras.length],
      );
      await Promise.all(asked.map((camera) => camera && getPicture(camera)));
    }
    const seconds = (await readProcessorTime()) - before;
    return {
      name: 'still pictures of 320 × 180 answered a second on one core',
      value: answered / seconds,
      limit: 200,
      isLeast: true,
      unit: '',
    };
  } finally {
    demo.kill();
  }
}

const AT_ONCE = 10;

/** The address of a small picture of each camera that has one. */
async function listPictures(url: string): Promise<string[]> {
  const { list } = await getJson<{ list: { id: number }[] }>(`${url}${urls.getServerList}?output=json`);
  const session = list[0]?.id;
  const { Cameras } = await getJson<{ Cameras: { id: number; disabled: number; state: number }[] }>(
    `${url}${urls.getCameraList}?s=${session}&output=json`,
  );
  return Cameras.filter(({ disabled, state }) => disabled === 0 && state === 0).map(
    ({ id }) =>
      `${url}${urls.video}?s=${session};camera=${id};stream=bench;w=320;h=180;q=5;format=transcodedJpeg`,
  );
}

async function getJson<Reply>(address: string): Promise<Reply> {
  return (await fetch(address)).json() as Promise<Reply>;
}

async function getPicture(address: string): Promise<void> {
  const response = await fetch(address);
  if (response.headers.get('content-type') !== 'image/jpeg') throw new Error(await response.text());
  // Reads the body to its end, so that a picture counts only once it has arrived whole.
  await response.arrayBuffer();
}

/** What it costs when five watch the same moving pictures instead of one. */
async function measureWatchers(): Promise<Figure> {
  // Not both at once, because `process.cpuUsage` covers the whole process.
  const alone = await watchFor(1);
  const together = await watchFor(5);
  return {
    name: 'cost of five who watch sixteen cameras, against one',
    value: together / alone,
    limit: 1.5,
    unit: '×',
  };
}

/** Processor seconds for each picture drawn. */
async function watchFor(watchers: number): Promise<number> {
  const pictures = new Pictures();
  let shown = 0;
  const before = process.cpuUsage();
  await new Promise<void>((resolve) => {
    for (let index = 0; index < watchers * 16; index++) {
      // Five watchers make 80 watches of 16 names, so indexes 0, 16, 32, 48 and 64 share "Camera
      // 0".
      const name = `Camera ${index % 16}`;
      pictures.watch({ scene: 'dock', name, width: 640, height: 360, quality: 60, frameRate: 15 }, () => {
        shown += 1;
        if (shown >= watchers * 16 * 30) resolve();
      });
    }
  });
  await pictures.close();
  const { user, system } = process.cpuUsage(before);
  // Microseconds become seconds. A picture shown to five counts once: 2400 calls / 5 = 480.
  return (user + system) / 1e6 / (shown / watchers);
}
