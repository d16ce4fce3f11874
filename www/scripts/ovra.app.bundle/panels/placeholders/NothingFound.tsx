import { Icons } from '../../common/icons/Icons';
import type { Finding } from '../../libs/search/Coverage';
import { COLD_VIDEO } from '../../libs/search/coldVideo';
import { useStores } from '../../libs/useStores';
import SearchStore from '../../stores/SearchStore';
import type { Camera } from '../../types/Camera';
import { isCloudCopy } from '../../types/SearchItem';
import { FetchingIcon, PanelTextIcon } from './PanelIcons';

type Explanation = { icon: string; text: string };

const NO_VIDEO: Explanation = { icon: Icons.videoNone, text: KZ.N_('No Video Available') };

const EXPLANATIONS: Readonly<Record<Finding | 'recorderSilent', Explanation>> = {
  playable: NO_VIDEO,
  nothingRecorded: NO_VIDEO,
  inColdStorage: { icon: Icons.videoNone, text: COLD_VIDEO },
  recorderSilent: { icon: Icons.videoNone, text: KZ.N_('The recorder does not answer.') },
  notAnswered: { icon: Icons.videoNone, text: KZ.N_('The cloud archive does not answer.') },
  refused: { icon: Icons.videoNone, text: KZ.N_('The cloud archive cannot be searched.') },
  notSearched: { icon: Icons.search, text: KZ.N_('Time not searched') },
};

/** Says why a camera has no picture at the time that is shown. */
export function NothingFound({ camera }: { camera: Camera }) {
  const { reason, isBeingSearched } = useStores(() => ({
    reason: findReason(camera),
    isBeingSearched: SearchStore.hasSuccessor(),
  }));
  const { icon, text } = EXPLANATIONS[reason];
  return isBeingSearched ? <FetchingIcon /> : <PanelTextIcon icon={icon} iconText={KZ._(text)} />;
}

/** While its recorder is away, a camera may have been searched by its copy in the cloud alone. */
function findReason(camera: Camera): keyof typeof EXPLANATIONS {
  const finding = SearchStore.getShownFinding(camera);
  const isOpen = finding === 'notAnswered' || (finding === 'nothingRecorded' && isCloudCopy(camera));
  return isOpen && SearchStore.getNvrSearchId() === null ? 'recorderSilent' : finding;
}
