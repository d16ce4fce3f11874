import type { Source } from '@brinmoor/renderer';
import { getBestLiveSource, getBestSearchSource } from '../libs/video/SourceSelection';
import PanelStore from '../stores/PanelStore';

/** Chooses which of its candidates a panel of this size plays. */
export const selectSource = (sources: Source[], width: number, height: number): Source | undefined =>
  sources.some(({ ranges }) => ranges) // as only recordings have them
    ? getBestSearchSource(sources, PanelStore.getPreferredSource())
    : getBestLiveSource(sources, width, height);
