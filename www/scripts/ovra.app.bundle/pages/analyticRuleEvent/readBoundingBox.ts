import type { AnalyticRuleEvent } from '../../actions/AnalyticActions';
import { readOutline } from '../../libs/AnalyticUtils';
import type { BoundingBox } from './drawEventPicture';

/** What the rule has detected, if it tells that: the first one where there are several. */
export function readBoundingBox({ rule, metadata }: AnalyticRuleEvent): BoundingBox | undefined {
  const text = metadata.find(({ key }) => key === 'BoundingBox')?.value;
  const outline = readOutline(`${text}`);
  return outline && { outline, color: toVisibleColor(rule.osdConfig?.borderColor) };
}

/** As style sheets write it. Recorders send a colour without any opacity for a rule that has none. */
const toVisibleColor = ([red, green, blue, alpha]: readonly number[] = []): string | undefined =>
  alpha ? `rgba(${red}, ${green}, ${blue}, ${alpha})` : undefined;
