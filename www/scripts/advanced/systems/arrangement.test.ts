/*
 * Puts texts into local storage, has them read back by restoreArrangement, and compares the bus
 * messages that follow, in their order. The listeners are subscribed once for both rows and write
 * to one shared list, so each run has to empty storage and that list first.
 */
import { expect, test } from 'vitest';
import { subscribe } from '../core/bus';
import { restoreArrangement } from './arrangement';

const seen: unknown[][] = [];
for (const name of [
  'changeLeftNavSize',
  'changeTriggerDialogSize',
  'sortSidebarSection',
  'setRangeSelector',
] as const) {
  subscribe(name, (...args) => seen.push([name, ...args]));
}

// In the first row 5000 is clamped to 100, and entries that fail isSorting drop out singly. In the
// second nothing passes: "300" is text, [300] lacks the width.
test.each([
  {
    stored: {
      leftNavSizeChange: '[0,377]',
      triggerDialogSizeChange: '[300,400]',
      sidebarSectionSorted: '[["live","views",1],["live","maps",7],["__proto__","views",1],7]',
      rangeSelectorChanged: '["size",5000]',
    },
    messages: [
      ['changeLeftNavSize', 377], // with which the hidden column comes back
      ['changeLeftNavSize', 0],
      ['changeTriggerDialogSize', 300, 400],
      ['sortSidebarSection', 'live', 'views', 1],
      ['setRangeSelector', 'size', 100],
    ],
  },
  {
    stored: {
      leftNavSizeChange: '["300"]',
      triggerDialogSizeChange: '[300]',
      sidebarSectionSorted: '{"live":1}',
      rangeSelectorChanged: '["constructor",5]',
    },
    messages: [],
  },
])('of the stored arrangement, $messages counts', ({ stored, messages }) => {
  localStorage.clear();
  seen.length = 0;
  for (const [key, text] of Object.entries(stored)) localStorage.setItem(key, text);
  restoreArrangement();
  expect(seen).toEqual(messages);
});
