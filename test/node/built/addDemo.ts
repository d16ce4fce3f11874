import { range } from 'es-toolkit';
import type { Page } from 'playwright';
import { onTestFinished } from 'vitest';
import type { DemoOptions } from '../../../demo/steering';
import { startNumberedDemo } from '../witness';
import { Device, type Traits } from './Device';
import { HARD_WORLD } from './hardWorld';
import type { ServedBuild } from './serveBuild';
import { button, enterAddress, type Login, logIn, title } from './user';

export type Newcomer = Traits & {
  login?: Login;
  /** Whether they switch on all recorders at once, which they do unless told otherwise. */
  wantsAll?: boolean;
  /** What the user types as the address; its host and port unless told otherwise. */
  typed?: (host: string) => string;
};

/** A new device whose user has added a demo web service, and sees its recorders. Both end with the running test. */
export async function addDemo(build: ServedBuild, options: DemoOptions, newcomer: Newcomer = {}) {
  const { login, wantsAll = true, typed = (host) => host, ...traits } = newcomer;
  const { hangingRecorders = 0, recorders = ['depot'], ...others } = { ...HARD_WORLD, ...options };
  const demo = await startNumberedDemo({ hangingRecorders, recorders, ...others });
  const device = await Device.start(build, traits);
  const { page } = device;
  onTestFinished(async () => {
    await page.close();
    await demo.stop();
  });
  await device.loadAfresh();
  await enterAddress(page, typed(new URL(demo.url).host));
  if (login) await logIn(page, login);
  else await button(page, 'LOGIN').click();
  await title(page, 'Servers').waitFor();
  if (hangingRecorders && wantsAll) await enableRecorders(page, hangingRecorders + recorders.length);
  return { demo, device, page };
}

/** On the page that opens after the log-in to a new web service: of several recorders, none is enabled yet. */
export async function enableRecorders(page: Page, count: number): Promise<void> {
  for (const index of range(count)) await page.getByRole('checkbox').nth(index).click();
}
