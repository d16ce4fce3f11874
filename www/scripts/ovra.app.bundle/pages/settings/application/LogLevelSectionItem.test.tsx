/*
 * Picks a level through the row and checks that the row's description, the logger's level and the
 * recorded entries all follow.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../../test/browser/render';
import { Logger, LogLevel } from '../../../libs/Logger';
import { LogLevelSectionItem } from './LogLevelSectionItem';

test('the log follows its level at once', async () => {
  const level = Logger.getLevel();
  // The logger is shared, so its former level is put back even if the test fails.
  onTestFinished(() => Logger.setLevel(level));
  await Logger.reset();
  render(<LogLevelSectionItem />);
  const row = page.getByRole('button', { name: 'Log Level' });
  expect(row).toHaveAccessibleDescription('Info');

  await row.click();
  await page.getByRole('radio', { name: 'Error' }).click();
  await expect.element(row).toHaveAccessibleDescription('Error');
  Logger.warn('too detailed now');
  Logger.error('failed');

  expect(Logger.getLevel()).toBe(LogLevel.ERROR);
  // The warning lies below the chosen level, so one record is left.
  expect((await Logger.getRecords()).records).toMatchObject([{ values: ['failed'] }]);
});
