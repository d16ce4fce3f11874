import { BackButton } from './BackButton';
import { Toolbar, type ToolbarProps } from './Toolbar';

type SettingsToolbarProps = ToolbarProps & {
  /** Translated here. */
  sectionName?: string;
};

/** The tool bar of every settings page. */
export const SettingsToolbar = ({ sectionName, ...others }: SettingsToolbarProps) => (
  <Toolbar
    left={[<BackButton key="back" />]}
    title={sectionName ? KZ._(sectionName) : KZ._('Settings')}
    {...others}
  />
);
