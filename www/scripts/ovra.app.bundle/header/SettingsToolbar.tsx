import { BackButton } from './BackButton';
import { Toolbar, type ToolbarProps } from './Toolbar';

export type SettingsToolbarProps = ToolbarProps & { sectionName?: string };

/** The tool bar of every settings page. */
export const SettingsToolbar = ({ sectionName, ...others }: SettingsToolbarProps) => (
  <Toolbar left={[<BackButton key="back" />]} title={KZ._(sectionName || 'Settings')} {...others} />
);
