/*
 * Takes one export of two cameras and a microphone through its whole life: start, completion,
 * download and end. The steps build on each other, since files can be fetched only after
 * completion and the status is gone after the end.
 */
import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

test('an export is completed, gives each of its files, and is gone when it is ended', async () => {
  const { depot, fetchCamera, fetchAudioDevice } = await startDepot();
  const cameras = [await fetchCamera('aisle'), await fetchCamera('mainGate')];
  const inputs = [await fetchAudioDevice('yard'), ...cameras];
  const [started] = await resultsOf<[KZWEB2.VideoExport]>((callback) =>
    depot.videoExport(callback, inputs, 'mp4', ...recordedMinutes(1), 'Van & #2; dusk'),
  );
  // The files are listed in another order than the inputs, where the microphone came first. The
  // name holds characters that have a meaning in addresses, so the downloads also show that they
  // survive.
  const filenames = ['Aisle 3.mp4', 'Main Gate.mp4', 'Yard Microphone.wav'].map(
    (name) => `Van & #2; dusk - ${name}`,
  );
  expect(started).toMatchObject({ cameras, filenames });

  const getStatus = () => answerOf((callback) => started.getStatus(callback));
  const { completed } = KZWEB2.videoExportStatusTypes;
  await expect.poll(getStatus).toMatchObject([{ success: true }, { status: completed }]);
  const sizeOf = async (index: number) => (await (await fetch(started.getDownloadUri(index))).blob()).size;
  const totalSize = (await sizeOf(0)) + (await sizeOf(1)) + (await sizeOf(2));
  const [exported] = await resultsOf<[KZWEB2.VideoExportStatus]>((callback) => started.getStatus(callback));
  expect(exported).toMatchObject({ videoExport: started, status: completed, percentComplete: 100 });
  // One decimal place allows the sizes to differ by about 5%.
  expect(exported.totalSize / totalSize).toBeCloseTo(1, 1); // the web service writes the files only now
  // Three files have the indexes 0 to 2, so 3 is the first without one.
  expect(() => started.getDownloadUri(3)).toThrow('File index is not generated for this export.');

  await resultsOf((callback) => started.endExport(callback));
  expect(await getStatus()).toEqual([new KZWEB2.ResponseStatus(false, 'An error occurred.')]);
});
