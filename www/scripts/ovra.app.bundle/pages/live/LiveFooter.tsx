/*
 * Stacks up to three bars below the live panels: the progress of a tour, the event monitor, and
 * the search in sound. The stores decide on the first and the last; the event monitor bar is
 * rendered in either case.
 */
import { EventMonitorBar } from '../../footer/EventMonitorBar';
import { useStores } from '../../libs/useStores';
import { PanelSelectionTypes } from '../../libs/video/PanelSelectionTypes';
import { getSearchableAudio } from '../../stores/aggregators/searchableAudio';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { AudioSearchSelection, TourProgressBar } from './lateTools';

/** What stands below the live panels, while there is something. */
export function LiveFooter({ id }: { id: string }) {
  // The tour item is turned into a boolean here, so a step from one item to the next does not
  // change the result.
  const { isOnTour, audioDevice, selection } = useStores(() => ({
    isOnTour: TourStore.getActiveTourItem(id) !== undefined,
    audioDevice: getSearchableAudio(id),
    selection: PanelStore.getSelection(id, PanelSelectionTypes.search),
  }));
  return (
    <>
      {isOnTour && <TourProgressBar id={id} />}
      <EventMonitorBar id={id} />
      {audioDevice && selection && (
        <AudioSearchSelection audioDevice={audioDevice} groupId={id} selection={selection} />
      )}
    </>
  );
}
