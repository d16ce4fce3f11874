import { useEffect, useEffectEvent, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { appFlux } from '../../libs/appFlux';
import { isSame, useStores } from '../../libs/useStores';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import { getTriggerKey } from '../../types/StoreUtils';

/** By the keys of triggers, each with its index in the list. */
type Places = Readonly<Record<string, number>>;

const NO_PLACES: Places = {};

/**
 * Keeps each trigger that is switched in its place, where a second tap switches it back. "Recent", "Frequent" and a filter
 * text that names a state would move it away, and its neighbour under the finger.
 *
 * @param view what the user has chosen to see: once that changes, every trigger stands where it belongs
 */
export function useSteadyPlaces(
  view: string,
  triggers: readonly KZWEB2.Trigger[],
): readonly KZWEB2.Trigger[] {
  const [kept, setKept] = useState({ view, places: NO_PLACES });
  const places = kept.view === view ? kept.places : NO_PLACES;
  const shown = useStores(() => placeTriggers(triggers, places), isSame);

  const keepPlace = useEffectEvent((key: string) => {
    const place = shown.findIndex((trigger) => getTriggerKey(trigger) === key);
    if (place >= 0) setKept({ view, places: { [key]: place, ...places } });
  });
  useEffect(
    () =>
      appFlux.listenTo(SoftTriggerActions.setSoftTriggerState, ({ softTrigger }) =>
        keepPlace(getTriggerKey(softTrigger)),
      ),
    [],
  );
  return shown;
}

/** The triggers in their order, but for those whose places are given, be they among them or not. */
function placeTriggers(triggers: readonly KZWEB2.Trigger[], places: Places): readonly KZWEB2.Trigger[] {
  if (places === NO_PLACES) return triggers;
  const steady = SoftTriggerStore.getAllTriggers().flatMap((trigger) => {
    const place = places[getTriggerKey(trigger)];
    return place === undefined ? [] : { trigger, place };
  });
  const moved = new Set(steady.map(({ trigger }) => trigger));
  const shown = triggers.filter((trigger) => !moved.has(trigger));
  for (const { trigger, place } of steady.toSorted((one, other) => one.place - other.place)) {
    shown.splice(place, 0, trigger);
  }
  return shown;
}
