import { publish, subscribe } from '../core/bus';
import { getInterval } from '../core/dates';
import type { CurrentScreen } from './CurrentScreen';

/** Has the thumbnails of a search made whenever its span is known, also where an address has brought it. */
export function followThumbnailSearches(info: CurrentScreen['currentHashInfo']): void {
  subscribe('searchMetadataRetrieved', (_metadata, start, end) => {
    const { searchMode, searchCameras, layout } = info;
    const [camera] = searchCameras;
    if (searchMode !== 'thumbnail' || !camera || !layout) return;
    publish('destroyThumbnailSearch', layout.length);
    publish('createThumbnailSearch', camera, start, end, getInterval(start, end, layout));
  });
}
