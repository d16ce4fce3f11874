/*
 * Lets the user pick one of sixteen text colours, each shown by its name and a swatch. The
 * FontColor value itself is the key of an option, so the same value marks the current choice,
 * paints the swatch through colorToCss and identifies what was chosen.
 */
import { PageSectionSelectDialogItem } from '../../../common/pageSections/PageSectionSelectDialogItem';
import { PageSectionSelectItem } from '../../../common/pageSections/PageSectionSelectItem';
import { colorToCss, FontColor } from '../../../libs/video/OSD';
import styles from './FontColorSelectItem.module.css';

type FontColorSelectItemProps = {
  /**
   * Missing until the recorder has told the font; the row then has no current value.
   */
  color?: FontColor;
  disabled: boolean;
  onChoose: (color: FontColor) => void;
};

/** The colour of the text on the picture. */
export const FontColorSelectItem = ({ color, ...item }: FontColorSelectItemProps) => (
  <PageSectionSelectItem
    {...item}
    name={KZ.N_('Font Color')}
    options={getColors()}
    value={color}
    renderOption={({ key, display }, isSelected, choose) => (
      <PageSectionSelectDialogItem
        description={
          <span className={styles.sample}>
            {display}
            <span className={styles.swatch} style={{ background: colorToCss(key) }} />
          </span>
        }
        value={key}
        isSelected={isSelected}
        onTap={choose}
      />
    )}
  />
);

/**
 * Built at each render, so the names are translated when they are shown and not when the module
 * loads. A colour left out here could neither be chosen nor shown as the current one.
 */
const getColors = () => [
  { key: FontColor.white, display: KZ._('White') },
  { key: FontColor.aqua, display: KZ._('Aqua') },
  { key: FontColor.fuchsia, display: KZ._('Fuchsia') },
  { key: FontColor.yellow, display: KZ._('Yellow') },
  { key: FontColor.silver, display: KZ._('Silver') },
  { key: FontColor.red, display: KZ._('Red') },
  { key: FontColor.lime, display: KZ._('Lime') },
  { key: FontColor.blue, display: KZ._('Blue') },
  { key: FontColor.gray, display: KZ._('Gray') },
  { key: FontColor.teal, display: KZ._('Teal') },
  { key: FontColor.purple, display: KZ._('Purple') },
  { key: FontColor.olive, display: KZ._('Olive') },
  { key: FontColor.black, display: KZ._('Black') },
  { key: FontColor.maroon, display: KZ._('Maroon') },
  { key: FontColor.green, display: KZ._('Green') },
  { key: FontColor.navy, display: KZ._('Navy') },
];
