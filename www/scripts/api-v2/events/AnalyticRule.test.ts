/*
 * Checks that a rule gets the same defaults whether its arguments are left out or null, and that
 * colours default to fully transparent.
 */
import { expect, test } from 'vitest';
import { AnalyticRule, AnalyticRuleOSDConfig } from './AnalyticRule';

const empty = {
  server: null,
  id: 0,
  deviceId: 0,
  sourceId: null,
  name: '',
  osdConfig: null,
  metadataEnabled: false,
  metadataTemplates: [],
};

// Parameter defaults would stand in for undefined only, so null needs its own row.
test.each([
  { title: 'nothing', rule: new AnalyticRule() },
  { title: 'null for everything', rule: new AnalyticRule(null, null, null, null, null, null, null, null) },
])('a rule built from $title has all defaults', ({ rule }) => {
  expect({ ...rule }).toEqual(empty);
});

test('a rule without colours draws nothing', () => {
  expect(new AnalyticRuleOSDConfig()).toMatchObject({
    backgroundColor: [0, 0, 0, 0],
    borderColor: [0, 0, 0, 0],
  });
});
