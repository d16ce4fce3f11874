/*
 * Checks that a rule's type follows from its metadata keys: a bounding box is required, a person
 * key refines it, and the case of the letters counts.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { getRuleType } from './AnalyticRuleTypes';

test.each([
  { keys: ['PersonKey', 'BoundingBox'], type: 'bounding_box_person' },
  { keys: ['ObjectType', 'BoundingBox'], type: 'bounding_box' },
  { keys: ['PersonKey'], type: undefined },
  { keys: ['boundingbox'], type: undefined },
])('a rule that tells $keys is of the type $type', ({ keys, type }) => {
  const templates = keys.map((key) => new KZWEB2.EventMetadataTemplate(key));
  expect(getRuleType(new KZWEB2.AnalyticRule(null, 1, 1, null, '', null, true, templates))).toBe(type);
});
