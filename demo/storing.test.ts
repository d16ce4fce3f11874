/*
 * Changes something on a recorder and checks that lists show it only after the storing time. Each
 * row puts the word "Changed" into its data, so that one search fits every list.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { urls } from '../www/scripts/api-v2/head/urls';
import { defaultOsd } from './site/cameraSettings';
import { startService } from './testing/startService';

type Path = keyof typeof urls;

const s = '20';
const user = { name: 'pia', grpName: 'Changed' };
const device = { host: 'Changed', port: '80', connectionProtocol: '1', enabled: 'true' };
/**
 * Form data holds text only, so each setting becomes a pair of strings. `fontName` comes after the
 * spread, or the default would replace it.
 */
const text = Object.entries({ ...defaultOsd, fontName: 'Changed' }).map(([name, value]) => [
  name,
  `${value}`,
]);

test.each<{ list: Path; method: string; path: Path; data: Record<string, string> }>([
  { list: 'users', method: 'POST', path: 'users', data: user },
  { list: 'userGroups', method: 'POST', path: 'users', data: user },
  { list: 'devices', method: 'POST', path: 'devices', data: { deviceType: 'Acme', ...device } },
  { list: 'devices', method: 'PUT', path: 'devices', data: { id: '1', ...device } },
  { list: 'getCameraList', method: 'POST', path: 'camera', data: { camera: '1', name: 'Changed' } },
  { list: 'camera', method: 'POST', path: 'camera', data: { camera: '1', ...Object.fromEntries(text) } },
  { list: 'getServerList', method: 'POST', path: 'systemInfo', data: { systemName: 'Changed' } },
  { list: 'systemInfo', method: 'POST', path: 'systemInfo', data: { systemName: 'Changed' } },
])(
  '$list shows what $method $path has changed once the recorder has stored it',
  async ({ list, ...change }) => {
    // Only the date is faked: it stands still until moved by hand, while real timers go on, which
    // requests over the network may need.
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const { service, ask, get } = await startService({ recorders: ['testRoom'], storingTime: 1000 });
    const read = async () => JSON.stringify((await get(list, { s, camera: 1 })).body);
    const before = await read();

    const { method, path, data } = change;
    await ask(urls[path], { method, body: new URLSearchParams({ s, ...data }) });
    // Without this, a request that changed nothing would pass the next check unnoticed.
    expect(service.changes()).not.toEqual([]);
    // One millisecond short of the storing time of 1000, the list must be as before; the last one
    // completes it.
    vi.advanceTimersByTime(999);
    expect(await read()).toBe(before);
    vi.advanceTimersByTime(1);
    expect(await read()).toContain('Changed');
  },
);
