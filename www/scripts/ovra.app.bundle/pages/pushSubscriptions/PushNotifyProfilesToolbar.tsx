import { BackButton } from '../../header/BackButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const PushNotifyProfilesToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Event Monitor Profiles')} left={[<BackButton key="back" />]} {...props} />
);
