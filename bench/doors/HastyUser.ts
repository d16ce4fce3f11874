import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page } from 'playwright';
import type { DemoService } from '../../demo/DemoService';
import { type Dice, diceFor, pick } from '../../demo/pictures/dice';
import { deviceIds } from '../../demo/site/depot/securityDevices';
import type { Answer } from '../../demo/steering';
import { waitFor } from '../../test/node/engines/waitFor';
import { securityIntegrationsSensorState as states } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Visit } from '../lists/Visit';
import { PHONE } from '../start/Installation';
import { type Note, readSensorControl, readTriggerControl, type Tap } from './TapJudge';

const DEPOT = 2;

const ACTIONS = { path: urls.securityIntegrationsDeviceSensors, method: 'POST' };
const SWITCHES = { path: urls.trigger, method: 'POST' };

/** Taps in one place before the next. */
const STAY = 10;

/** Milliseconds for which a control must have been there before it takes a press, and a bit. */
const GUARD_TIME = 550;

/** Milliseconds that a busy machine may take to open a page or to close a dialog. */
const WORKING_TIME = 5000;

/** Milliseconds after which a trigger is only held on: that goes on until it is switched off. */
const SWITCHING_TIME = 5000;

/** Milliseconds without anything new after which a tap is over. */
const CALM = 400;

/** What can be the matter with an answer. */
const ANSWERS: readonly [Answer, ...Answer[]] = [
  { body: { success: true, actionSuccessful: false } },
  { body: { success: false, errorText: 'No.' } },
  { status: 403 },
  { status: 500 },
  { body: '<html></html>' },
  { fault: 'cut', isCarriedOut: true },
  { fault: 'cut', isCarriedOut: true },
  { fault: 'silence', isCarriedOut: true },
];

/** Where doors, partitions and triggers can be acted on: the entry of the menu, and what is opened there. */
const PLACES = [
  { entry: 'Doors', item: 'Front Door' },
  { entry: 'Live', item: 'Main Gate' },
  { entry: 'Partitions', item: 'Warehouse' },
  { entry: 'Soft Triggers' },
  { entry: 'Doors', item: 'Main Gate' },
  { entry: 'Doors', item: 'Workshop' },
] as const;

type Control = { name: string; x: number; y: number };

/** The buttons and rows of the topmost layer, with their middles. */
const listControls = `[...document.querySelectorAll('button, [role="menuitem"]')]
  .filter((control) => control.checkVisibility() && !control.closest('[inert], [aria-hidden="true"]'))
  .map((control) => {
    const { x, y, width, height } = control.getBoundingClientRect();
    const name = control.getAttribute('aria-label') ?? control.textContent;
    return { name, x: x + width / 2, y: y + height / 2 };
  })
  .filter(({ x, y }) => x > 0 && x < innerWidth && y > 0 && y < innerHeight)`;

/** Somebody who opens doors, arms partitions and switches triggers in a hurry while everything goes wrong. */
export class HastyUser {
  readonly #page: Page;
  readonly #devTools: CDPSession;
  readonly #demo: DemoService;
  readonly #seed: string;
  /** The phone shows something else, where nobody taps on doors. */
  #isPaused = false;

  constructor({ page, devTools, installation }: Visit, seed: string) {
    this.#page = page;
    this.#devTools = devTools;
    this.#demo = installation.demo;
    this.#seed = seed;
  }

  /** Does the tap of this number, and waits until all is over that it has led to. */
  async tap(number: number): Promise<Tap> {
    const dice = diceFor(this.#seed, number);
    const place = Math.floor(number / STAY);
    if (number % STAY === 0) await this.#goTo(place);
    const control = await this.#choose(place, dice);
    const earlier = await this.#page.evaluate<Note[]>('takeNotes()');
    this.#demo.forgetRequests();

    const accident = this.#prepareAccident(control, dice);
    await this.#press(control, dice);
    await accident;
    const tap = await this.#waitForEnd(dice);
    for (const which of [ACTIONS, SWITCHES]) this.#demo.release(which);
    return { ...tap, earlier };
  }

  async #goTo(number: number): Promise<void> {
    const { entry, ...place } = PLACES[number % PLACES.length] ?? PLACES[0];
    const page = this.#page;
    await waitFor(entry, async () => {
      while (await page.getByRole('dialog').last().isVisible()) await this.#closeDialog();
      const back = page.getByRole('button', { name: 'Back', exact: true });
      while (await back.isVisible()) await back.click({ timeout: WORKING_TIME });
      await page.getByRole('button', { name: 'Menu', exact: true }).click({ timeout: WORKING_TIME });
      await page.getByRole('button', { name: entry, exact: true }).click({ timeout: WORKING_TIME });
      await page.getByRole('heading', { name: entry, exact: true }).waitFor({ timeout: WORKING_TIME });
      if (!('item' in place)) return true;
      const item = page.getByRole('button', { name: place.item }).first();
      await (entry === 'Live'
        ? item.dblclick({ timeout: WORKING_TIME })
        : item.click({ timeout: WORKING_TIME }));
      return true;
    });
  }

  /** A control that does something, perhaps in a menu. Some are pressed before anybody could have read them. */
  async #choose(place: number, dice: Dice): Promise<Control> {
    const acts = (name: string) => Boolean(readSensorControl(name) ?? readTriggerControl(name));
    const opensMenu = (name: string) => /^(Temporarily Unlock|Actions), /.test(name);
    let misses = 0;
    const control = await waitFor('a control', async () => {
      const controls = await this.#page.evaluate<Control[]>(listControls);
      const [first, ...others] = controls.filter(({ name }) => acts(name) || opensMenu(name));
      if (first) return pick(dice, 1, [first, ...others]);
      misses += 1;
      // The tap before may have led to a page where nothing can be done.
      await (misses % 5 === 0 ? this.#goTo(place) : this.#wakeBar());
      return undefined;
    });
    if (dice(2) < 0.8) await sleep(GUARD_TIME);
    if (!opensMenu(control.name)) return control;
    await this.#page.mouse.click(control.x, control.y);
    await sleep(GUARD_TIME);
    const rows = await this.#page.evaluate<Control[]>(listControls);
    const [row, ...others] = rows.filter(({ name }) => acts(name));
    return row ? pick(dice, 3, [row, ...others]) : control;
  }

  /** The bar over a picture hides while nobody touches the picture. */
  async #wakeBar(): Promise<void> {
    const isPictureOpen = await this.#page.getByRole('button', { name: 'Save Frame' }).isVisible();
    if (isPictureOpen) await this.#page.mouse.click(PHONE.width / 2, PHONE.height / 2);
    await sleep(GUARD_TIME);
  }

  /** Once, twice or three times at the same spot, whatever is there by then. */
  async #press({ x, y }: Control, dice: Dice): Promise<void> {
    const times = dice(4) < 0.6 ? 1 : dice(4) < 0.9 ? 2 : 3;
    for (let press = 0; press < times; press++) {
      if (press > 0) await sleep(50 + 150 * dice(4 + press));
      if (this.#isPaused) return;
      await this.#devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
      await this.#devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    }
  }

  /** Lets something go wrong around the press. Ends when it is over. */
  async #prepareAccident({ name }: Control, dice: Dice): Promise<void> {
    const page = this.#page;
    const demo = this.#demo;
    const wait = (throwNumber: number, longest: number) => sleep(longest * dice(throwNumber));
    const which = readTriggerControl(name) ? SWITCHES : ACTIONS;
    const accidents: [() => unknown, ...(() => unknown)[]] = [
      () => {},
      () => {},
      () => demo.delay(which, 1500 * dice(20)),
      () => demo.answer(which, pick(dice, 20, ANSWERS)),
      () => demo.answer(which, pick(dice, 20, ANSWERS)),
      () => Object.values(deviceIds).forEach((device) => void demo.endDeviceLogin(DEPOT, device)),
      async () => {
        demo.delay(which, 800 * dice(20));
        await wait(21, 600);
        this.#isPaused = true;
        await page.evaluate(`document.dispatchEvent(new Event('pause'))`);
        await wait(22, 1000);
        await page.evaluate(`document.dispatchEvent(new Event('resume'))`);
        this.#isPaused = false;
      },
      async () => {
        demo.delay(which, 300);
        await wait(21, 500);
        demo.cutConnections();
      },
      async () => {
        await wait(21, 200);
        demo.setOffline(true);
        await wait(22, 3000);
        demo.setOffline(false);
      },
      () => this.#turnUnderFinger(name),
      () => this.#turnUnderFinger(name),
    ];
    await pick(dice, 10, accidents)();
  }

  /** The lock is turned by somebody else, and the page learns of it at the moment of the tap. */
  async #turnUnderFinger(name: string): Promise<void> {
    const shown = readSensorControl(name);
    if (!shown || !/^(Unlock|Lock), /.test(name)) return;
    const status = [name.startsWith('Unlock') ? states.unlocked : states.locked];
    this.#demo.setSensor(DEPOT, shown.device, shown.sensor, { status });
    await this.#page.evaluate(`void fetchSensors(${DEPOT}, ${shown.device})`);
  }

  /** Reads and answers all messages, and logs in where that is wanted, or doesn't. */
  async #waitForEnd(dice: Dice): Promise<Omit<Tap, 'earlier'>> {
    const page = this.#page;
    const notes: Note[] = [];
    const messages: string[] = [];
    let cancelledAt: number | undefined;
    const begin = Date.now();
    let calmSince = begin;
    const dialog = page.getByRole('dialog').last();
    await waitFor('the end of a tap', async () => {
      const news = await page.evaluate<Note[]>('takeNotes()');
      notes.push(...news);
      const isHeldOnly = (note: Note) =>
        'path' in note && note.path === urls.trigger && Date.now() - begin > SWITCHING_TIME;
      const count = (kind: Note['kind']) =>
        notes.filter((note) => note.kind === kind && !isHeldOnly(note)).length;
      const isSending = await page.getByText('(Sending Action)').first().isVisible();
      const isOpen = await dialog.isVisible();
      if (!news.every(isHeldOnly) || isSending || isOpen || count('sent') > count('answered'))
        calmSince = Date.now();
      if (isOpen && (await dialog.getByRole('textbox').count()) > 0) {
        const isCancelled = dice(30) < 0.3;
        if (!isCancelled) await this.#fillIn(dice(31) < 0.2 ? 'wrong' : undefined);
        const answer = isCancelled ? 'Cancel' : 'OK';
        await dialog.getByRole('button', { name: answer, exact: true }).click({ timeout: WORKING_TIME });
        if (isCancelled) cancelledAt = Date.now();
      } else if (isOpen) {
        messages.push((await dialog.textContent({ timeout: WORKING_TIME })) ?? '');
        await this.#closeDialog();
      }
      return !isOpen && Date.now() - calmSince > CALM;
    });
    const arrivals = this.#demo
      .requests(ACTIONS.path)
      .flatMap(({ method, time }) => (method === 'POST' ? time : []));
    return { notes, messages, cancelledAt, arrivals };
  }

  /** A message, a menu or the details of an item. */
  async #closeDialog(): Promise<void> {
    const dialog = this.#page.getByRole('dialog').last();
    const button = dialog.getByRole('button', { name: /^(OK|Cancel)$/ }).last();
    if (await button.isVisible()) await button.click({ timeout: WORKING_TIME });
    else await this.#page.keyboard.press('Escape');
  }

  async #fillIn(secret?: string): Promise<void> {
    const [username, password] = [
      this.#page.getByLabel('Username'),
      this.#page.getByLabel('Password', { exact: true }),
    ];
    if (await username.isVisible()) {
      await username.fill('admin');
      await password.fill(secret ?? 'harbour');
    } else {
      await this.#page.getByLabel('Access Code', { exact: true }).fill(secret ?? '2468');
    }
  }
}
