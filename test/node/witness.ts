import { DemoService } from '../../demo/DemoService';
import type { DemoOptions, NumberedCamera } from '../../demo/steering';
import { bundleScript } from './bundleScript';
import { seeMotion } from './seeMotion';

/** Those of each demo that this process has started. */
const cameras: NumberedCamera[] = [];

let witness: Promise<string> | undefined;

/** Starts a demo web service for a journey: its pictures tell whose they are, and when they were taken. */
export async function startNumberedDemo(options: DemoOptions): Promise<DemoService> {
  const demo = await DemoService.start({ isNumbered: true, ...options });
  cameras.push(...demo.numberedCameras());
  return demo;
}

/** What each page of the mobile client runs on a journey, ahead of its own scripts. It knows the demos that are there by now. */
export async function makeWitness(): Promise<string> {
  witness ??= bundleScript('test/inside/witness.ts');
  return `window.numberedCameras = ${JSON.stringify(cameras)}; ${await witness}`;
}

type ScriptedPage = { evaluate(expression: string): Promise<unknown> };

/** Waits until the witness has seen a camera's picture move, in a panel of its name. */
export const seeMoving = (page: ScriptedPage, camera: string): Promise<void> =>
  seeMotion(() => page.evaluate(`seenFrames[${JSON.stringify(camera)}]`));
