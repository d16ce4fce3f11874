import { onTestFinished } from 'vitest';
import { commands } from 'vitest/browser';
import type { DemoOptions, Steering } from '../../demo/steering';

declare module 'vitest/browser' {
  interface BrowserCommands {
    startDemo(options: DemoOptions): Promise<string>;
    steerDemo(url: string, method: keyof Steering, args: unknown[]): Promise<unknown>;
    stopDemo(url: string): Promise<void>;
  }
}

/** The steering of a demo web service, from the browser: the same operations, each awaited. */
export type Demo = { readonly url: string } & {
  [Method in keyof Steering]: (
    ...args: Parameters<Steering[Method]>
  ) => Promise<Awaited<ReturnType<Steering[Method]>>>;
};

/** Starts a demo web service for the running test; it ends with the test. */
export async function startDemo(options: DemoOptions = {}): Promise<Demo> {
  const url = await commands.startDemo(options);
  onTestFinished(() => commands.stopDemo(url));
  const steering = {
    get: (_target: object, method: string) => {
      if (method === 'url') return url;
      if (method === 'then') return undefined; // awaiting the demo itself must not call the server
      return (...args: unknown[]) => commands.steerDemo(url, method as keyof Steering, args);
    },
  };
  return new Proxy({}, steering) as Demo;
}
