import { parentPort } from 'node:worker_threads';
import type { Picture } from './Picture';
import { Painter } from './paint/Painter';

const painter = new Painter();

parentPort?.on('message', ({ id, picture }: { id: number; picture: Picture }) => {
  parentPort?.postMessage({ id, jpeg: painter.draw(picture) });
});
