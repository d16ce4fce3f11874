import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { videoExportStatusTypes } from '../../www/scripts/api-v2/head/states';
import { cameraIds } from '../site/depot/cameras';
import { startService } from '../testing/startService';

const { pending, exporting, completed, failure } = videoExportStatusTypes;

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2025-12-04T12:15:00Z') }));
afterEach(() => void vi.useRealTimers());

/** An export of half an hour, and a way to see how it does some milliseconds later. */
async function startExport(camera: number) {
  const { get } = await startService();
  const span = { start: '2025-12-04T11:00:00Z', end: '2025-12-04T11:30:00Z' };
  const { body } = await get('videoexport', { s: 2, camera, ...span, format: 'mp4' });
  const named = { export: (body as { export_id: string }).export_id };
  return async (milliseconds: number) => {
    vi.setSystemTime(Date.now() + milliseconds);
    const download = await get('videoexport', { ...named, action: 'download', file: 0 });
    return { ...((await get('videoexport', named)).body as object), download: download.status };
  };
}

test('an export waits, gets on, can be fetched, and is dropped after 15 minutes', async () => {
  const after = await startExport(cameraIds.aisle);
  expect(await after(0)).toMatchObject({ status: pending, progress: 0, download: 404 });
  expect(await after(2000)).toMatchObject({ status: exporting, progress: 50, download: 404 });
  expect(await after(14 * 60_000)).toMatchObject({ status: completed, progress: 100, download: 200 });
  expect(await after(60_000)).toMatchObject({ success: false, download: 404 });
});

test('an export of a camera that has recorded nothing fails', async () => {
  const after = await startExport(cameraIds.sideGate);
  expect(await after(60_000)).toMatchObject({ status: failure, download: 404 });
});
