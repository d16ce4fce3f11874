import type { EngineId, Source } from '@brinmoor/renderer';
import { getBestLiveSource, getBestSearchSource } from '../libs/bestSource';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';

/** The ways in which the renderer may play a stream. */
export const PLAYBACK_ENGINES: readonly EngineId[] = [
  'live/x-kzws-H264/websocket-mse',
  'live/x-kzws-JPEG/http-polling',
  'live/x-kzws-JPEG/websocket',
  'search/x-kzsv-MP4/html5-video',
  'search/x-kzws-JPEG/http-polling-client',
  'search/x-kzws-JPEG/http-polling-server',
];

/** Chooses which of its candidates a panel of this size plays. */
export const selectSource = (sources: Source[], width: number, height: number): Source | undefined =>
  ApplicationStore.getCurrentPageInfo().pageId === PageTypes.search
    ? getBestSearchSource(sources, PanelStore.getPreferredSource())
    : getBestLiveSource(sources, width, height);
