import { BackButton } from '../../header/BackButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const PtzPresetsToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('PTZ Presets')} left={[<BackButton key="back" />]} {...props} />
);
