import type { AnalyticRuleEvent } from '../../actions/AnalyticActions';
import { rgbaForArray } from '../../common/utils/color';
import { readOutline } from '../../libs/AnalyticUtils';
import type { BoundingBox } from './drawEventPicture';

/** What the rule has detected, if it tells that: the first one where there are several. */
export function readBoundingBox({ rule, metadata }: AnalyticRuleEvent): BoundingBox | undefined {
  const text = metadata.find(({ key }) => key === 'BoundingBox')?.value;
  const outline = readOutline(`${text}`);
  return outline && { outline, color: toVisibleColor(rule.osdConfig?.borderColor) };
}

/** Recorders send a colour without any opacity for a rule that has none. */
const toVisibleColor = (channels: readonly number[] = []): string | undefined =>
  channels[3] ? rgbaForArray(channels) : undefined;
