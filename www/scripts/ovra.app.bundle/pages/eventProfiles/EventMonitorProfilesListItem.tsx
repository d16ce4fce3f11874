import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import { iconForType } from '../../common/icons/iconForType';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { PageTypes } from '../../libs/PageTypes';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';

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

EventMonitorProfilesListItem.containsText = (
  { profile: { name, description } }: Pick<EventMonitorProfilesListItemProps, 'profile'>,
  text: string,
): boolean => matchesText([name, description], text);

function runProfile(profile: KZWEB2.EventMonitorProfile): void {
  if (PanelStore.isScrollView()) {
    PanelActions.setLayout({ id: PanelGroupTypes.live, layout: LayoutTypes[0] });
  }
  EventMonitoringActions.setActiveProfile(profile);
  EventMonitoringActions.setPlaying(true); // it may be the active one already, and paused
  ApplicationActions.changePage(PageTypes.live);
}
