import { range } from 'es-toolkit';
import { onTestFinished } from 'vitest';
import type { DemoOptions } from '../../../demo/steering';
import { startNumberedDemo } from '../witness';
import { Device, type Traits } from './Device';
import { HARD_WORLD } from './hardWorld';
import type { ServedBuild } from './serveBuild';
import { button, enterAddress, type Login, logIn, title } from './user';

type Newcomer = Traits & { login?: Login };

/** A new device whose user has added a demo web service, and sees its recorders. Both end with the running test. */
export async function addDemo(build: ServedBuild, options: DemoOptions, { login, ...traits }: Newcomer = {}) {
  const { hangingRecorders = 0, recorders = ['depot'], ...others } = { ...HARD_WORLD, ...options };
  const demo = await startNumberedDemo({ hangingRecorders, recorders, ...others });
  const device = await Device.start(build, traits);
  const { page } = device;
  onTestFinished(async () => {
    await page.close();
    await demo.stop();
  });
  await device.loadAfresh();
  await enterAddress(page, new URL(demo.url).host);
  if (login) await logIn(page, login);
  else await button(page, 'LOGIN').click();
  await title(page, 'Servers').waitFor();
  // None of several is enabled yet.
  const count = hangingRecorders && hangingRecorders + recorders.length;
  for (const index of range(count)) await page.getByRole('checkbox').nth(index).check();
  return { demo, device, page };
}
