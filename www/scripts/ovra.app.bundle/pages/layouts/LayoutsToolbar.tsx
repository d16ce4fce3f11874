/*
 * Gives the shared toolbar a title and a back button, which props may replace.
 */
import { BackButton } from '../../header/BackButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

export const LayoutsToolbar = (props: ToolbarProps) => (
  <Toolbar title={KZ._('Layouts')} left={[<BackButton key="back" />]} {...props} />
);
