import { BackButton } from '../../header/BackButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const PushNotifyRulesToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Analytic Rules')} left={[<BackButton key="back" />]} {...props} />
);
