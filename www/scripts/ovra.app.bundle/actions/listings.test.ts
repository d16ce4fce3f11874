/*
 * Feeds several answers in a row to a function wrapped by `believe`, then compares what reaches
 * the inner callback, or what `getListingState` tells of the list after each answer.
 */
import { expect, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '../../api-v2';
import { believe, getListingState } from './listings';

const call = { id: 'TestActions.fetchThings' };

test('the views of a doubted answer keep the folders with which they came, whose numbers others have changed since', () => {
  const service = addService('http://gate.example');
  const taken: string[] = [];
  const take = believe(
    call,
    (_service: KZWEB2.Service, views: readonly KZWEB2.View[], folders: readonly KZWEB2.ViewFolder[]) => {
      taken.push([views, folders].map((list) => list.map(({ name }) => name).join('+')).join(' in '));
      // Changes the very objects that `believe` holds as the last undoubted answer, so a new
      // folder numbered 1 no longer fits the views kept from before.
      for (const folder of folders) folder.id = `own ${folder.id}`;
    },
  );
  const answer = (...names: string[]) => {
    const folder = new KZWEB2.ViewFolder(1, 'Yard', 0);
    const views = names.map((name) => new KZWEB2.View(name, folder));
    take(service, views, names.length > 0 ? [folder] : []);
    return getListingState(service, call);
  };
  expect([['A', 'B'], ['A', 'B'], [], ['B'], ['A', 'B']].map((names) => answer(...names))).toEqual([
    'known',
    'known',
    'doubted',
    'doubted',
    'known',
  ]);
  // The empty answer and the one with B alone are doubted, so the earlier views are passed on with
  // their own folder.
  expect(new Set(taken)).toEqual(new Set(['A+B in Yard']));
});

test('a group is the same in every session, and a list that was never filled is known to be empty in the end', () => {
  stopClock();
  const service = addService('http://gate.example');
  const take = believe(call, () => {});
  const states = [[], [], []].map((list) => {
    vi.advanceTimersByTime(5000);
    take(service, list);
    return getListingState(service, call);
  });
  expect(states).toEqual(['doubted', 'doubted', 'known']);
  // `keyOf` cuts off the session, so both paths become `/Office` and the second answer lacks
  // nothing.
  for (const session of ['0x1f', '0x20']) take(service, [new KZWEB2.Group(`${session}_/Office`, 'Office')]);
  expect(getListingState(service, call)).toBe('known');
});

test('a case that somebody has renamed is told by its new name alone', () => {
  const service = addService('http://gate.example');
  const taken: string[][] = [];
  const take = believe(call, (_service: KZWEB2.Service, cases: readonly KZWEB2.Case[]) => {
    taken.push(cases.map(({ name }) => name));
  });
  // A GUID goes before a name in the key, so both answers tell of `c1`; keyed by name, Visitor
  // would linger beside Banned.
  for (const name of ['Visitor', 'Banned']) take(service, [new KZWEB2.Case([], 'c1', name)]);
  expect(taken).toEqual([['Visitor'], ['Banned']]);
});
