import { OPERATOR } from './user';

export const SIZES = {
  phone: { width: 390, height: 844 },
  tablet: { width: 1024, height: 768 },
  desktop: { width: 1440, height: 900 },
};

/** Of the recorder: the second one sends H.264. */
const CAMERAS = ['Front door', 'Back door'];

/** What a journey can do in any browser. Each of these waits for its element; names and texts are whole. */
export type Visitor = {
  seeTitle(title: string): Promise<void>;
  see(text: string): Promise<void>;
  tap(button: string): Promise<void>;
  /** A camera's picture, in a panel of its name. */
  seeMoving(camera: string): Promise<void>;
  /** An entry of the open drawer. */
  choose(entry: string): Promise<void>;
  type(field: string, text: string): Promise<void>;
  reload(): Promise<void>;
  /** Leaves for another page, and comes back by the address: some browsers keep the page that was left, at a standstill. */
  comeBack(): Promise<void>;
  /** Checks that what is shown now is accessible: a journey does so on each page and dialog. The name goes into that of its screenshot. */
  look(name: string): Promise<void>;
};

/**
 * The newcomer's journey, in Chromium and in WebKit. It begins on an empty device, leads to the recorder `northGate`, and
 * leaves the device empty again.
 */
export async function getStarted(visitor: Visitor, address: string, size: string): Promise<void> {
  await visitor.see('Decline');
  await visitor.look('question');
  await visitor.tap('Decline');
  await visitor.seeTitle('Get Started');
  await visitor.look('address');
  await visitor.type('Address', address);
  await visitor.tap('NEXT');
  await visitor.see('North Gate found.');
  await visitor.type('Username', OPERATOR.username);
  await visitor.type('Password', OPERATOR.password);
  await visitor.look('login');
  await visitor.tap('LOGIN');
  await visitor.seeTitle('Servers');
  await visitor.see('Connected');
  await visitor.look('servers');
  await findRecorderInDrawer(visitor);
  await visitor.look('drawer');

  await visitor.reload();
  await visitor.seeTitle('Live');
  for (const camera of CAMERAS) await visitor.seeMoving(camera);
  await visitor.look('live');
  await findRecorderInDrawer(visitor);
  await visitor.choose('Cameras');
  await visitor.seeTitle('Cameras');
  await visitor.look('cameras');

  await visitor.comeBack();
  await visitor.seeTitle('Live');
  if (size === 'phone') await playRecording(visitor); // once in each browser, for time
  await visitor.tap('Menu');
  await visitor.choose('Configuration');
  await visitor.tap('APPLICATION');
  await visitor.tap('Reset All Data');
  await visitor.tap('Yes');
  await visitor.see('Decline'); // only where everything could be removed
}

async function playRecording(visitor: Visitor) {
  await visitor.tap('Menu');
  await visitor.choose('Search');
  await visitor.seeTitle('Search');
  await visitor.tap('Search');
  for (const camera of CAMERAS) await visitor.seeMoving(camera);
}

async function findRecorderInDrawer(visitor: Visitor) {
  await visitor.tap('Menu'); // a question would lie above it
  await visitor.see('1 Servers Connected');
}
