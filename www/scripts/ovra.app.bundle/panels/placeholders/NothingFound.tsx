import { Icons } from '../../common/icons/Icons';
import type { Finding } from '../../libs/search/Coverage';
import { COLD_VIDEO } from '../../libs/search/coldVideo';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import SearchStore from '../../stores/SearchStore';
import type { Camera } from '../../types/Camera';
import { isCloudCopy } from '../../types/SearchItem';
import { FetchingIcon, PanelTextIcon } from './PanelIcons';

/** `toBeSearched`: not searched either, and "Play" does so. */
type Reason = Finding | 'recorderSilent' | 'toBeSearched';

/** A text may name that button. */
type Explanation = { icon: string; text: string };

const NO_VIDEO: Explanation = { icon: Icons.videoNone, text: KZ.N_('No Video Available') };

const EXPLANATIONS: Readonly<Record<Reason, Explanation>> = {
  playable: NO_VIDEO,
  nothingRecorded: NO_VIDEO,
  inColdStorage: { icon: Icons.videoNone, text: COLD_VIDEO },
  recorderSilent: { icon: Icons.videoNone, text: KZ.N_('The server does not answer.') },
  notAnswered: { icon: Icons.videoNone, text: KZ.N_('The cloud archive does not answer.') },
  refused: { icon: Icons.videoNone, text: KZ.N_('The cloud archive cannot be searched.') },
  notSearched: { icon: Icons.search, text: KZ.N_('Time not searched') },
  toBeSearched: { icon: Icons.search, text: KZ.N_('Time not searched. "{0}" searches there.') },
};

/** Says why a camera has no picture at the time that is shown. */
export function NothingFound({ camera }: { camera: Camera }) {
  const { reason, isBeingSearched } = useStores(() => ({
    reason: findReason(camera),
    isBeingSearched: SearchStore.hasSuccessor(),
  }));
  const { icon, text } = EXPLANATIONS[reason];
  if (isBeingSearched) return <FetchingIcon />;
  return <PanelTextIcon icon={icon} iconText={formatString(KZ._(text), [KZ._('Play')])} />;
}

/** While its recorder is away, a camera may have been searched by its copy in the cloud alone. */
function findReason(camera: Camera): Reason {
  const finding = SearchStore.getShownFinding(camera);
  // Where another camera has something, "Play" plays that.
  if (finding === 'notSearched' && SearchStore.getShownFinding() === finding) return 'toBeSearched';
  const isOpen = finding === 'notAnswered' || (finding === 'nothingRecorded' && isCloudCopy(camera));
  return isOpen && SearchStore.getNvrSearchId() === null ? 'recorderSilent' : finding;
}
