import type { BrowserCommand } from 'vitest/node';
import { DemoService } from '../../demo/DemoService';
import type { DemoOptions, Steering } from '../../demo/steering';

/** Demo web services that browser tests have started, by address. */
const running = new Map<string, DemoService>();

const startDemo: BrowserCommand<[options: DemoOptions]> = async (_context, options) => {
  const service = await DemoService.start(options);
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
