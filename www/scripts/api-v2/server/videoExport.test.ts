import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

test('an export names its inputs first, in their order, and leaves out those without an id', async () => {
  const { demo, gate } = await startRecorders();
  const filenames = [null, 'Export.mp4']; // a file is fetched by its place here, whatever the others are called
  const body = { success: true, export_id: 'e1', filenames };
  await demo.answer(urls.videoexport, { body }, { body: { success: true } });
  const inputs = [new KZWEB2.AudioDevice(gate, 7), new KZWEB2.AudioDevice(gate), new KZWEB2.Camera(gate, 0)];
  const start = new Date('2024-03-05T07:08:09Z');
  const end = new Date('2024-03-05T07:09:09Z');

  const ask = () => answerOf<unknown[]>((callback) => gate.videoExport(callback, inputs, 'mp4', start, end));
  const [, started] = await ask();

  expect(started).toEqual(new KZWEB2.VideoExport(gate, 'e1', inputs, 'mp4', start, end, ['', 'Export.mp4']));
  const [request] = await demo.requests(urls.videoexport);
  expect(request?.query).toEqual([
    ['audio', '7'],
    ['camera', '0'],
    ['s', '0x1f'],
    ['start', '2024-03-05T07:08:09Z'],
    ['end', '2024-03-05T07:09:09Z'],
    ['name', 'Export'],
    ['format', 'mp4'],
  ]);
  expect(await ask()).toEqual([new KZWEB2.ResponseStatus(false, 'An error occurred.')]); // has no id
});
