import { expect, onTestFinished, test, vi } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { readRestoreFile } from './readRestoreFile';

test('a backup is read from the phone and from the web, and every failure is told', async () => {
  const demo = await startDemo({ anyOrigin: true });
  await demo.answer('backup.vura', { body: 'from the web' });
  await demo.answer('gone.vura', { status: 404, body: 'Not here.' });
  const phone = startFakePhone();
  phone.files.set('content://downloads/7', new Blob(['from the phone']));

  await expect(readRestoreFile(`${demo.url}backup.vura`)).resolves.toBe('from the web');
  await expect(readRestoreFile('content://downloads/7')).resolves.toBe('from the phone');
  await expect(readRestoreFile(`${demo.url}gone.vura`)).rejects.toThrow('404');
  await expect(readRestoreFile('file:///nowhere')).rejects.toThrow();
});

test('a log-in in the address is sent as one', async () => {
  const request = vi.spyOn(window, 'fetch').mockResolvedValue(new Response('from the web'));
  onTestFinished(() => request.mockRestore());
  await readRestoreFile('https://ann:p%40ss@gate.example/backup.vura?v=2');
  expect(request.mock.calls).toMatchObject([
    ['https://gate.example/backup.vura?v=2', { headers: { Authorization: `Basic ${btoa('ann:p@ss')}` } }],
  ]);
});
