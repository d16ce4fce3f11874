/*
 * Draws one door as a row with its name, place and live state, and opens the door's page on a tap.
 * The static containsText works without rendering, so a list can filter doors by text before it
 * makes rows of them.
 */
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import DoorsPageActions from '../../actions/DoorsPageActions';
import { getStatusText } from '../../common/integrations/getStatusText';
import { DoorState } from '../../common/integrations/StateText';
import { useUpdates } from '../../common/integrations/useUpdates';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { PageTypes } from '../../libs/PageTypes';
import { placeOf } from '../../stores/aggregators/placeOf';
import { findOpenLock, isActedOn } from '../../stores/aggregators/SecurityIntegrations';
import { useNames } from '../integrations/useNames';

type DoorsListItemProps = { door: KZWEB2.SecurityIntegrationsDeviceSensor };

/** A door, with its state as it is now. */
export function DoorsListItem({ door }: DoorsListItemProps) {
  useUpdates([door]);
  const { name, place } = useNames(door);
  return (
    <ListItem lines={[name, place, <DoorState key="state" item={door} />]} onTap={() => openDoor(door)} />
  );
}

function openDoor(door: DoorsListItemProps['door']): void {
  // The door is set before the page changes, so the page that opens can already find it.
  DoorsPageActions.setTargetDoor(door);
  ApplicationActions.changePage(PageTypes.door);
}

DoorsListItem.containsText = ({ door }: DoorsListItemProps, text: string): boolean => {
  // The lock's text is matched beside the door's own status, so a search also finds a door by the
  // state of its lock.
  const openLock = findOpenLock(door);
  return matchesText(
    [
      door.name,
      ...placeOf(door),
      openLock ? KZ._(openLock) : '',
      getStatusText(door),
      isActedOn(door) ? KZ._('(Sending Action)') : '',
    ],
    text,
  );
};
