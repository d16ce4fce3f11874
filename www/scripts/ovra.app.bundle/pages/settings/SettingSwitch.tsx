import { PageSectionToggleItem } from '../../common/pageSections/PageSectionToggleItem';
import { useStores } from '../../libs/useStores';
import type { Setting } from './Setting';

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
    active={useStores(setting.get)}
    onToggle={() => setting.set(!setting.get())}
  >
    {description && KZ._(description)}
  </PageSectionToggleItem>
);
