import type { SearchContent } from '../../../libs/search/liveSelection';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import { may } from '../../../stores/aggregators/may';
import { getSearchableAudio } from '../../../stores/aggregators/searchableAudio';
import PanelStore from '../../../stores/PanelStore';

const { live } = PanelGroupTypes;

/** All that the live page shows and that is heard there, as far as the user may search it. */
export function getLiveContent(): SearchContent {
  const audio = getSearchableAudio(live);
  return {
    panels: PanelStore.getCameras(live).filter(({ camera }) => may('search', camera)),
    audio: audio && may('search', audio) ? audio : undefined,
  };
}
