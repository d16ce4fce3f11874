import { tsImport } from 'tsx/esm/api';
import type { BrowserCommand } from 'vitest/node';
import type { DemoService } from '../../demo/DemoService';
import { kindDemo } from '../../demo/kindDemo';
import type { DemoOptions, Steering } from '../../demo/steering';

/** Demo web services that browser tests have started, by address. */
const running = new Map<string, DemoService>();

/**
 * Vitest's settings import this file, and would take every module that it names with them: a mistake in the demo
 * web service would then stop all tests, and each change to it would start them anew.
 */
let demo: Promise<typeof import('../../demo/DemoService')> | undefined;

const startDemo: BrowserCommand<[options: DemoOptions]> = async (_context, options) => {
  demo ??= tsImport('../../demo/DemoService.ts', import.meta.url);
  const { DemoService } = await demo;
  const service = await DemoService.start({ ...kindDemo, ...options });
  service.setNaturalEvents(false); // whatever moves by chance would trigger links in the middle of a test
  running.set(service.url, service);
  return service.url;
};

const steerDemo: BrowserCommand<[url: string, method: keyof Steering, args: unknown[]]> = (
  _context,
  url,
  method,
  args,
) => {
  const service = running.get(url);
  if (!service) throw new Error(`No demo web service runs at ${url}`);
  return (service[method] as (...args: unknown[]) => unknown).apply(service, args);
};

const stopDemo: BrowserCommand<[url: string]> = async (_context, url) => {
  await running.get(url)?.stop();
  running.delete(url);
};

/** What browser tests can ask of the test run. */
export const demoCommands = { startDemo, steerDemo, stopDemo };
