import { PageSectionSliderItem } from '../../common/pageSections/PageSectionSliderItem';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import type { Setting } from './Setting';

type SettingSliderProps = {
  /** Untranslated. */
  name: string;
  setting: Setting<number>;
  bounds: { min: number; max: number };
  /** How many percent one step is. */
  percent?: number;
};

/** A row that shows a setting in percent. Each whole number that its slider passes is set at once. */
export const SettingSlider = ({ name, setting, bounds, percent = 1 }: SettingSliderProps) => (
  <PageSectionSliderItem
    {...bounds}
    name={name}
    value={useStores(setting.get)}
    formatLabel={(value) => formatString(KZ._('{0}%'), [value * percent])}
    onChange={setting.set}
  />
);
