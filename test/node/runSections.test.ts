/*
 * Runs two faulty sections and one unknown name through runSections, and compares the printed
 * lines and the failures it returns.
 */
import { expect, test } from 'vitest';
import { runSections, type Tell } from '../../bench/runSections';

const figure = (name: string, value: number) => ({ name, value, limit: 10, unit: 'ms' });

test('the benchmark prints each figure as it comes, and a section that fails costs no other one', async () => {
  const lines: string[] = [];
  const measuresAndFails = async (tell: Tell) => {
    await tell(figure('early', 5));
    // The line has to be out once `tell` resolves, before the section throws.
    expect(lines.at(-1)).toBe('kept    early: 5.0 ms, wanted at most 10 ms');
    throw new Error('The browser has gone.');
  };
  const breaksPromise = (tell: Tell) => tell(Promise.resolve([figure('late', 11)]));
  const sections = { measuresAndFails, breaksPromise };

  // Every object inherits `toString`, so a plain lookup in `sections` would find a function under
  // that name.
  const names = ['measuresAndFails', 'toString', 'breaksPromise'];
  const failures = await runSections(sections, names, '', (line) => lines.push(line));
  expect(failures).toEqual([
    expect.stringContaining('measuresAndFails: Error: The browser has gone.'),
    'There is no "toString"; choose from measuresAndFails, breaksPromise.',
    'BROKEN  late: 11.0 ms, wanted at most 10 ms',
  ]);
});
