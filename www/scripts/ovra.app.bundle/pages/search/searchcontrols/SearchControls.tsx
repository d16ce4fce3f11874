import type { Metadata } from '../../../libs/search/Metadata';
import { useStores } from '../../../libs/useStores';
import SearchStore from '../../../stores/SearchStore';
import { ScrollableTimeLine } from '../../../timeline/ScrollableTimeLine';
import { MetadataMonitor } from './MetadataMonitor';

type SearchControlsProps = { metadata: Metadata };

/** Steers the playback of a search. */
export function SearchControls({ metadata }: SearchControlsProps) {
  const isShown = useStores([SearchStore], () => SearchStore.getMetadataDisplay());
  return (
    <div>
      {isShown && <ScrollableTimeLine metadata={metadata} disabled={metadata.hasColdVideo} />}
      <MetadataMonitor />
    </div>
  );
}
