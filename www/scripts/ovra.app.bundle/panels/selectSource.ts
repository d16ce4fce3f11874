import type { Source } from '@brinmoor/renderer';
import { PageTypes } from '../libs/PageTypes';
import { getBestLiveSource, getBestSearchSource } from '../libs/video/SourceSelection';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';

/** Chooses which of its candidates a panel of this size plays. */
export const selectSource = (sources: Source[], width: number, height: number): Source | undefined =>
  ApplicationStore.getCurrentPageInfo().pageId === PageTypes.search
    ? getBestSearchSource(sources, PanelStore.getPreferredSource())
    : getBestLiveSource(sources, width, height);
