import { PageSectionToggleItem } from '../../common/pageSections/PageSectionToggleItem';
import { type Setting, useSetting } from './useSetting';

type SettingSwitchProps = {
  /** Untranslated, as is the description. */
  name: string;
  description?: string;
  setting: Setting<boolean>;
};

/** A row that switches a setting on and off. */
export const SettingSwitch = ({ name, description, setting }: SettingSwitchProps) => (
  <PageSectionToggleItem
    name={name}
    active={useSetting(setting.get)}
    onToggle={() => setting.set(!setting.get())}
  >
    {description && KZ._(description)}
  </PageSectionToggleItem>
);
