import { setTimeout as sleep } from 'node:timers/promises';
import { sum } from 'es-toolkit';
import { WebSocket } from 'ws';
import { clips } from '../../../demo/clips/clips';
import type { DemoService } from '../../../demo/DemoService';
import type { Size } from '../../../demo/frameNumbers';
import { urls } from '../../../www/scripts/api-v2/head/urls';

/** The test room, whose cameras send four streams each. */
export const ROOM = 20;

/** From the smallest on, each with the distance of its id from that of the camera. */
const STREAMS = [
  { distance: 300, ...clips.stream180 },
  { distance: 200, ...clips.stream360 },
  { distance: 100, ...clips.stream720 },
  { distance: 0, ...clips.stream1080 },
];

/** The smallest stream of a camera that needn't be enlarged to fill a panel, or else the largest. */
export function findSmallest(camera: number, panel: Size): number {
  const fills = ({ width, height }: Size) => width >= panel.width || height >= panel.height;
  return camera + (STREAMS.find(fills)?.distance ?? 0);
}

/** The bytes that come in so many milliseconds to somebody who only receives some streams. */
export async function receiveBare(
  demo: DemoService,
  cameras: readonly number[],
  time: number,
): Promise<number> {
  const received = cameras.map((camera) => {
    const query = new URLSearchParams({ s: `${ROOM}`, camera: `${camera}`, format: 'h264' });
    const socket = new WebSocket(`${demo.url.replace('http', 'ws')}${urls.video}?${query}`);
    const stream = { socket, bytes: 0 };
    socket.on('message', (message: Buffer) => {
      stream.bytes += message.length;
    });
    return stream;
  });
  await sleep(time);
  for (const { socket } of received) socket.close();
  return sum(received.map(({ bytes }) => bytes));
}
