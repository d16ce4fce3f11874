/*
 * Checks that records are kept while logging is off, and that a host's callback gets them while it
 * is on.
 */
import { expect, test, vi } from 'vitest';
import { Logging, type LogItem, log, logger } from './Logging';

const argumentsOf = (items: readonly LogItem[]) => items.map(({ args }) => args);

test('a logger that is switched off keeps the last records and writes nothing', () => {
  const written = vi.spyOn(console, 'log');
  const logging = new Logging();
  // Of the 60 records, 11 to 60 remain.
  for (let count = 1; count <= 60; count += 1) logging.log('record', count);

  expect(written).not.toHaveBeenCalled();
  expect(logging.storedLogs('log')).toHaveLength(50);
  expect(argumentsOf(logging.storedLogs('log', 2))).toEqual([
    ['record', 59],
    ['record', 60],
  ]);
  expect(logging.storedLogs('debug')).toEqual([]);
  expect(logging.storedLogs('log', 80)).toHaveLength(50);
  // The request for 80 is noted in the main logger, not in the one that was asked, and is kept
  // although that logger is off.
  expect(argumentsOf(logger.main.storedLogs('debug', 1))).toEqual([
    ['More records requested than max stored.', 80, 50],
  ]);
});

test('a host can route what is written into its own log', () => {
  const [first, second] = [vi.fn<(item: LogItem) => void>(), vi.fn<(item: LogItem) => void>()];
  logger.main.enabled = true;
  // The first callback is still in place when the second arrives, so it receives the notice of its
  // own replacement.
  logger.main.applyOverride(first);
  logger.main.applyOverride(second);
  log('one');
  logger.main.removeOverride();
  logger.main.enabled = false;

  expect(argumentsOf(first.mock.calls.flat())).toEqual([
    ['Overriding existing logging callback.', first, second],
  ]);
  expect(argumentsOf(second.mock.calls.flat())).toEqual([['one']]);
});
