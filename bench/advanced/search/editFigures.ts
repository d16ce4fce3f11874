/*
 * Plays random edits on the administration pages of two recorders and counts those that go wrong.
 * For each edit, the dice choose a recorder, a page, one of its edits and a fate, such as a
 * refusal or a cut connection. The edit is filled in and sent, and then two things are checked:
 * that the recorder has logged just the expected change, and that the page shows what the recorder
 * holds. All edits share one browser page and the state of the recorders, so each starts from what
 * the earlier ones left.
 */
import { isEqual } from 'es-toolkit';
import type { Locator, Page } from 'playwright';
import { diceFor, pick } from '../../../demo/pictures/dice';
import type { Answer, LoggedRequest } from '../../../demo/steering';
import { waitFor } from '../../../test/node/engines/waitFor';
import type { Figure } from '../../Figure';
import { ClientSite, publish } from '../ClientSite';
import { accountEdits } from './accountEdits';
import { cameraEdits } from './cameraEdits';
import { deviceEdits } from './deviceEdits';
import type { Ask } from './Edit';
import { openPage } from './openPage';
import { systemEdits } from './systemEdits';

/** `EDITS=30` is a short run. With the `SEED` that an earlier run has printed, the edits are the same. */
const EDITS = Number(process.env.EDITS ?? 300);
const SEED = process.env.SEED ?? `${Date.now() % 100_000}`;

/** Two of a kind: cameras, devices and users have the same ids on both. */
const RECORDERS = [2, 102] as const;

/** Enough to delete some. */
const ACCOUNTS = 50;

/** Milliseconds in which a page has read again what the recorder holds. */
const PATIENCE = 10_000;

/**
 * The page is drawn first and then one of its edits, so the single edit of the system page comes
 * up as often as the five of the accounts together.
 */
const pages = [accountEdits, systemEdits, deviceEdits, cameraEdits] as const;

/**
 * What happens to a change: whether the recorder is to log it, which answer replaces the usual
 * one, and how many milliseconds it is delayed. The first is separate from the answer, since a
 * change may be carried out although the client sees a failure.
 */
type Fate = { isCarriedOut: boolean; answer?: Answer; delay?: number };

const WELL: Fate = { isCarriedOut: true };

/** Two of three changes go well. */
const fates = [
  WELL,
  ...Array<Fate>(7).fill(WELL),
  { isCarriedOut: false, answer: { body: { success: false, errorText: 'Not now' } } },
  { isCarriedOut: true, delay: 1500 },
  { isCarriedOut: true, answer: { fault: 'cut', isCarriedOut: true } },
  { isCarriedOut: false, answer: { fault: 'cut', body: { success: true } } },
] as const satisfies readonly Fate[];

/** Whether recorders get what their administrator has asked for and nothing else, and the pages show it. */
export const measureEdits = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['depot', 'depot'] }, async (site) => {
    console.log(`${EDITS} edits with SEED=${SEED}`);
    for (const recorder of RECORDERS) site.demo.addAccounts(recorder, ACCOUNTS);
    const page = await site.context.newPage();
    await site.connectAll(page);
    await publish(page, 'modeChange', 'configuration');
    let [wrongChanges, wrongPages] = [0, 0];
    for (let number = 0; number < EDITS; number++) {
      const { areChangesRight, isPageRight } = await editByChance(site, page, number);
      if (!areChangesRight) wrongChanges += 1;
      if (!isPageRight) wrongPages += 1;
    }
    const figure = (name: string, value: number): Figure => ({ name, value, limit: 0, unit: '' });
    return [
      figure(`edits, of ${EDITS}, that changed something else than was asked for`, wrongChanges),
      figure('edits after which a page shows what the recorder lacks', wrongPages),
    ];
  });

async function editByChance({ demo }: ClientSite, page: Page, number: number) {
  // Depends on the seed and the number alone, not on how many throws earlier edits took.
  const dice = diceFor(SEED, number);
  const recorder = pick(dice, 0, RECORDERS);
  const edit = pick(dice, 1, pick(dice, 2, pages));
  const fate: Fate = pick(dice, 3, fates);
  // Asks the recorder directly, past the page. Some paths, such as that of a camera's settings,
  // already have a query, hence the choice between the two separators.
  const ask: Ask = async <Reply>(path: string) => {
    const response = await fetch(
      `${demo.url}${path}${path.includes('?') ? '&' : '?'}s=${recorder}&output=json`,
    );
    return (await response.json()) as Reply;
  };
  const form = await openPage(page, edit, recorder);
  const isRight = async () => isEqual(await edit.readShown(form), await edit.readHeld(ask));
  // The page has to be right before the edit, or a difference left from before would be blamed on
  // this one. Running out of time here ends the whole run.
  await waitFor('what the recorder holds', isRight);
  const asked = await edit.fill(form, { dice, number, recorder, ask });

  const { path, method, parameter } = edit;
  const requests = { path, method, recorder, ...(parameter && { parameter }) };
  if (fate.answer) demo.answerOne(requests, fate.answer);
  if (fate.delay) demo.delay(requests, fate.delay);
  // Both counts are taken right before sending, so that the slices below hold only what this edit
  // has caused.
  const earlier = demo.changes().length;
  const sent = demo.requests(path).length;
  await edit.send(form, asked);
  // The page's lists are read from the same path, so the method has to match too, and the
  // parameter where an edit names one.
  const isAnswered = () =>
    demo
      .requests(path)
      .slice(sent)
      .some((request) => request.method === method && request.endedAt && hasField(request, parameter));
  await waitFor('an answer', isAnswered);
  demo.release(requests);
  await waitFor('a free form', async () => (await form.locator('[aria-busy=true]').count()) === 0);
  if (fate.answer) await page.getByRole('alertdialog').waitFor(); // nobody is left in the belief that it is saved
  // Has to come before the comparison: some pages are read from their input fields, which would
  // still hold what was refused.
  await dismiss(page, form);

  // A page that stays wrong counts as a fault instead of ending the run.
  const isPageRight = await waitFor('what the recorder holds', isRight, PATIENCE).catch(() => false);
  const changes = demo
    .changes()
    .slice(earlier)
    .map(({ time, ...change }) => change);
  // Time can't be foreseen and is left out; all else has to match exactly. A change that is
  // carried out needs one entry, even if its answer was cut off, and a refused one needs none. A
  // second entry counts as wrong, too.
  const areChangesRight = isEqual(changes, fate.isCarriedOut ? [{ recorder, ...asked }] : []);
  if (!isPageRight || !areChangesRight) {
    console.log(`Edit ${number} of ${SEED}:`, { recorder, ...asked }, fate, 'gave', changes);
    if (!isPageRight) console.log('It shows', await edit.readShown(form));
  }
  return { areChangesRight, isPageRight };
}

const hasField = ({ form }: LoggedRequest, field?: string): boolean =>
  field === undefined || form.some(([name]) => name === field);

/** Closes the alerts, and drops what was typed and refused. */
async function dismiss(page: Page, form: Locator): Promise<void> {
  const ok = page.locator('dialog[open]').getByRole('button', { name: 'OK' });
  // Several alerts may be open, so it goes on until none is left.
  while (await ok.count()) await ok.first().click();
  const cancel = form.locator('.cancel:visible');
  // The button may be disabled when there is nothing to drop.
  if (await cancel.isEnabled()) await cancel.click();
}
