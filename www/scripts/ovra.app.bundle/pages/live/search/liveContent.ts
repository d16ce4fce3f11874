import type { SearchContent } from '../../../libs/search/liveSelection';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import { getSearchableAudio } from '../../../stores/aggregators/searchableAudio';
import PanelStore from '../../../stores/PanelStore';

const { live } = PanelGroupTypes;

/** All that the live page shows and that is heard there. */
export const getLiveContent = (): SearchContent => ({
  panels: PanelStore.getCameras(live),
  audio: getSearchableAudio(live),
});
