/*
 * Draws the title and back button; props of the caller come last and override both.
 */
import { BackButton } from '../../header/BackButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

export const SearchAudioDevicesToolbar = (props: ToolbarProps) => (
  <Toolbar title={KZ._('Select Audio Device')} left={[<BackButton key="back" />]} {...props} />
);
