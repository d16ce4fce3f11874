import type { Page } from 'playwright';
import { onTestFinished } from 'vitest';
import { WebSocket } from 'ws';
import type { DemoService } from '../../../demo/DemoService';
import { checkAccessibility } from './checkAccessibility';
import type { Device } from './Device';
import { button, openSettings } from './user';

/** Ticks some things on one of the two pages of subscriptions. */
export async function subscribe(page: Page, kind: string, ...names: string[]): Promise<void> {
  await openSettings(page, 'PUSH NOTIFICATIONS');
  await button(page, kind).click();
  for (const name of names) await button(page, name).click();
  await checkAccessibility(page);
  await button(page, 'Apply').click();
}

/** What a web service has the push network bring to a phone, in the order in which it comes. */
export function listenFor(demo: DemoService, device: Device): object[] {
  const received: object[] = [];
  const network = new WebSocket(`${demo.url.replace('http', 'ws')}pushNetwork?token=${device.pushToken}`);
  network.on('message', (text) => received.push(JSON.parse(`${text}`)));
  onTestFinished(() => network.terminate());
  return received;
}
