/*
 * Draws one profile as a list row and tells whether a filter text matches it. A tap makes the
 * profile the active one, sets it playing and then opens the live page. The filter looks at the
 * name and the description, the same two texts that the row shows.
 */
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { iconForType } from '../../common/icons/iconForType';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { PageTypes } from '../../libs/PageTypes';

type EventMonitorProfilesListItemProps = {
  profile: KZWEB2.EventMonitorProfile;
  /** Whether it is the one that runs. */
  selected: boolean;
};

/** A profile, which a tap runs on the live page. */
export const EventMonitorProfilesListItem = ({ profile, selected }: EventMonitorProfilesListItemProps) => (
  <ListItem
    left={<ListIconPrimary icon={iconForType(profile.type)} />}
    lines={profile.description ? [profile.name, profile.description] : [profile.name]}
    selected={selected}
    onTap={() => runProfile(profile)}
  />
);

// Takes just the profile, since the list filters before it knows which row is selected.
EventMonitorProfilesListItem.containsText = (
  { profile: { name, description } }: Pick<EventMonitorProfilesListItemProps, 'profile'>,
  text: string,
): boolean => matchesText([name, description], text);

function runProfile(profile: KZWEB2.EventMonitorProfile): void {
  EventMonitoringActions.setActiveProfile(profile);
  EventMonitoringActions.setPlaying(true); // it may be the active one already, and paused
  ApplicationActions.changePage(PageTypes.live);
}
