/*
 * Drives `UrlManager` through the handlers it puts on `window` and the queues filled before it
 * exists, and compares what reaches its callbacks. The queues must be filled before `start`, since
 * the constructor works them off at once. There, one list takes addresses and contents alike, so
 * their order shows too.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { startInstallation } from '../../../../../test/browser/installation';
import ApplicationActions from '../../actions/ApplicationActions';
import { openInSystemBrowser, SUCCESSOR_PAGES } from '../../libs/device/UrlUtils';
import { OemContent } from '../../libs/OemContent';
import ApplicationStore from '../../stores/ApplicationStore';
import { UrlManager } from './UrlManager';

function start() {
  const imported: string[] = [];
  const take = (text: string) => void imported.push(text);
  const manager = new UrlManager({ import: take, importContent: take });
  onTestFinished(() => manager.cleanup());
  return { manager, imported };
}

// Addresses are passed on normalised: lower-case scheme and host, no port 443, the space as `%20`.
// Only a whole match counts as an own page, so the docs page with `?v=2` gets through.
test.each([
  { opened: 'HTTPS://Gate.example:443/a b.vura', passed: ['https://gate.example/a%20b.vura'] },
  { opened: 'content://downloads/7', passed: ['content://downloads/7'] },
  { opened: `${OemContent.url.docs}?v=2`, passed: [`${OemContent.url.docs}?v=2`] },
  { opened: 'HTTPS://SUPPORT.brinmoor.example', passed: [] },
  { opened: OemContent.support.phoneUri, passed: [] },
  { opened: SUCCESSOR_PAGES.androidStore, passed: [] },
  { opened: 'vura://live?camera=3', passed: [] },
  { opened: 'no address', passed: [] },
])('$opened is passed on as $passed', ({ opened, passed }) => {
  const { imported } = start();
  window.handleOpenURL?.(opened);
  expect(imported).toEqual(passed);
});

test('what the application itself has opened is no backup that somebody offers', () => {
  startFakePhone();
  const { imported } = start();
  openInSystemBrowser('http://gate.example/service.web');
  // Port 80 is the default of http and drops out, so the first address equals the opened one. The
  // second shares only its host.
  for (const path of ['service.web', 'backup.vura']) window.handleOpenURL?.(`http://gate.example:80/${path}`);
  expect(imported).toEqual(['http://gate.example/backup.vura']);
});

// The bytes C3 BC are UTF-8 for ü. FF occurs nowhere in UTF-8, so the strict decoder throws and
// the bytes are kept.
test.each([
  { what: 'UTF-8 is decoded', base64: btoa('T\xc3\xbcr'), passed: ['Tür'] },
  { what: 'other bytes stay as they are', base64: btoa('\x00\xff\x80'), passed: ['\x00\xff\x80'] },
  { what: 'what is no base64 is dropped', base64: '%%%', passed: [] },
])('of opened content, $what', ({ base64, passed }) => {
  const { imported } = start();
  window.handleOpenContent?.(base64);
  expect(imported).toEqual(passed);
});

test('what was opened before the start is worked off once, and nothing after the end', () => {
  window.unprocessedUrls = ['::', 'file:///backup.vura'];
  window.unprocessedContents = [btoa('{}')];
  const { manager, imported } = start();
  const { handleOpenContent } = window;
  manager.cleanup();
  handleOpenContent?.(btoa('late'));
  expect(imported).toEqual(['file:///backup.vura', '{}']);
  // The handler is read before the second `start` sets it again. That one finds both queues
  // emptied by the first.
  expect([window.handleOpenURL, start().imported]).toEqual([undefined, []]);
});

test('content that came before the stores were loaded is there afterwards', async () => {
  const { restart } = await startInstallation('Gate');
  window.unprocessedContents = [btoa('{}')];
  await restart(() => new UrlManager({ importContent: ApplicationActions.setRestoreFile }).cleanup());
  expect(ApplicationStore.getRestoreFile()).toBe('{}');
});
