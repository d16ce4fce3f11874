/*
 * Starts WebKit's driver on a free port and turns the commands of a `Driver` into HTTP requests to
 * it. The driver has to answer a question for its status before a session is asked for. The port
 * and the session's id then stay in the closures of `ask` and `send`, and `ROUTES` gives the rest
 * of the address.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { join } from 'node:path';
import { CAPABILITIES, type Command, type Driver } from './Driver';
import type { Display } from './display';
import type { Programs } from './Programs';
import { PATIENCE, waitFor } from './waitFor';

/** WebKitGTK with its driver, and what it plays H.264 with. */
export const WEBKIT_PACKAGES = [
  'webkit2gtk-driver',
  'gstreamer1.0-libav',
  'gstreamer1.0-plugins-good',
  'gstreamer1.0-plugins-bad',
  'gstreamer1.0-gl',
  'libgl1-mesa-dri',
  'fonts-dejavu-core',
];

/**
 * The paths follow the session's address, or that of an element where an id is given:
 * `ElementClick` with the id "7" goes to `session/<sessionId>/element/7/click`.
 */
const ROUTES: Record<Command, [method: string, path: string]> = {
  Navigate: ['POST', 'url'],
  Refresh: ['POST', 'refresh'],
  ExecuteScript: ['POST', 'execute/sync'],
  ElementClick: ['POST', 'click'],
  ElementClear: ['POST', 'clear'],
  ElementSendKeys: ['POST', 'value'],
  SetWindowRect: ['POST', 'window/rect'],
  TakeScreenshot: ['GET', 'screenshot'],
};

const BROWSER_OPTIONS = { args: ['--automation'] };

/** The tool bar would keep the window wider than a phone. */
const NARROW_BARS = '* { min-width: 0; padding: 0; margin: 0; }';

export async function startWebKit(programs: Programs, display: Display): Promise<Driver> {
  await programs.write('.config/gtk-3.0/gtk.css', NARROW_BARS);
  // Found beforehand, since the driver is told its port when it starts.
  const port = await findFreePort();
  programs.start(['WebKitWebDriver', `--port=${port}`], {
    DISPLAY: display.name,
    XDG_CONFIG_HOME: join(programs.home, '.config'),
    NO_AT_BRIDGE: '1',
  });

  async function ask<Result>(
    method: string,
    path: string,
    fields?: object,
    signal?: AbortSignal,
  ): Promise<Result> {
    // `fetch` refuses a GET request that has a body.
    const body = method === 'POST' ? JSON.stringify(fields) : undefined;
    const reply = await fetch(`http://127.0.0.1:${port}/${path}`, { method, body, signal });
    const { value } = (await reply.json()) as { value: Result & { error?: string; message?: string } };
    // A failed command has its reason in `value` as well, in place of a result.
    if (!reply.ok) throw new Error(`${value.error}: ${value.message}`);
    return value;
  }

  // Until the driver listens, `fetch` fails, which `waitFor` takes for a try that got nothing.
  await waitFor("WebKit's driver", () => ask('GET', 'status'));
  const capabilities = { alwaysMatch: { ...CAPABILITIES, 'webkitgtk:browserOptions': BROWSER_OPTIONS } };
  // The driver waits for ever for a browser that has failed to start.
  const patience = AbortSignal.timeout(2 * PATIENCE);
  const { sessionId } = await ask<{ sessionId: string }>('POST', 'session', { capabilities }, patience);
  return {
    // The id is taken out of the fields, as it belongs in the path and not in the body.
    send(command, { id, ...fields } = {}) {
      const [method, path] = ROUTES[command];
      return ask(method, `session/${sessionId}/${id ? `element/${id}/` : ''}${path}`, fields);
    },
  };
}

async function findFreePort(): Promise<number> {
  // With port 0, the system chooses one that is free.
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  // The port has to be given up before the driver can listen there.
  await once(server.close(), 'close');
  return port;
}
