import { late } from '../../common/late';
import { EventMonitorBar } from '../../footer/EventMonitorBar';
import { TourProgressBar } from '../../footer/TourProgressBar';
import { useStores } from '../../libs/useStores';
import { PanelSelectionTypes } from '../../libs/video/PanelSelectionTypes';
import { getSearchableAudio } from '../../stores/aggregators/searchableAudio';
import PanelStore from '../../stores/PanelStore';

/** What stands below the live panels, while there is something. */
export function LiveFooter({ id }: { id: string }) {
  const { audioDevice, selection } = useStores(() => ({
    audioDevice: getSearchableAudio(id),
    selection: PanelStore.getSelection(id, PanelSelectionTypes.search),
  }));
  return (
    <>
      <TourProgressBar id={id} />
      <EventMonitorBar id={id} />
      {audioDevice && selection && (
        <AudioSearchSelection audioDevice={audioDevice} groupId={id} selection={selection} />
      )}
    </>
  );
}

const AudioSearchSelection = late(async () => (await import('./tools')).AudioSearchSelection);
