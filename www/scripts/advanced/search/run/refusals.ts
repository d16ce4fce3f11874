import { _ } from '../../core/texts';
import { OUT_OF_TIME } from '../RecordingSession';

/** What only the user can change, and what they are told of it. */
export const refusals: Readonly<Record<string, () => string>> = {
  [OUT_OF_TIME]: adviseToShorten,
  'No permission to search.': () => _('You do not have permission to search.'),
};

function adviseToShorten(): string {
  const advice = _('Please modify your search to span a smaller time range and try again.');
  return `${_('The search request timed out. ')}\n${advice}`;
}
