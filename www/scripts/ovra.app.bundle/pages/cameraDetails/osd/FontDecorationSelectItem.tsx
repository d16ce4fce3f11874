/*
 * Shows two settings, slant and weight, as one choice of four. The row works with a string key for
 * each pair: the current pair is turned into its key for display, and a chosen key back into its
 * pair for the caller. Each option is drawn in the style it stands for.
 */
import { PageSectionSelectDialogItem } from '../../../common/pageSections/PageSectionSelectDialogItem';
import { PageSectionSelectItem } from '../../../common/pageSections/PageSectionSelectItem';
import { FontStyle, FontWeight } from '../../../libs/video/OSD';

type FontDecorationSelectItemProps = {
  disabled: boolean;
  fontStyle?: FontStyle;
  weight?: FontWeight;
  /**
   * Gets both values at once, even if only one of them differs from before.
   */
  onChoose: (fontStyle: FontStyle, weight: FontWeight) => void;
};

/** Whether the text on the picture is bold, italic or both. */
export function FontDecorationSelectItem({
  disabled,
  fontStyle,
  weight,
  onChoose,
}: FontDecorationSelectItemProps) {
  const options = getDecorations();
  // Both parts have to match: italic with normal weight gives 'italic'. While the font is unknown
  // nothing matches, and the row has no value.
  const current = options.find((option) => option.fontStyle === fontStyle && option.weight === weight);
  const choose = (chosen: string) => {
    const option = options.find(({ key }) => key === chosen);
    if (option) onChoose(option.fontStyle, option.weight);
  };
  return (
    <PageSectionSelectItem
      name={KZ.N_('Font Decoration')}
      options={options}
      value={current?.key}
      disabled={disabled}
      renderOption={(option, isSelected, onTap) => (
        <PageSectionSelectDialogItem
          description={
            <span style={{ fontStyle: option.fontStyle, fontWeight: option.weight }}>{option.display}</span>
          }
          value={option.key}
          isSelected={isSelected}
          onTap={onTap}
        />
      )}
      onChoose={choose}
    />
  );
}

/**
 * These cover every pairing of the two styles with the two weights. The keys serve the dialog
 * alone and are not handed to the caller.
 */
const getDecorations = () => [
  { key: 'regular', display: KZ._('Regular'), fontStyle: FontStyle.normal, weight: FontWeight.normal },
  { key: 'italic', display: KZ._('Italic'), fontStyle: FontStyle.italic, weight: FontWeight.normal },
  { key: 'bold', display: KZ._('Bold'), fontStyle: FontStyle.normal, weight: FontWeight.bold },
  { key: 'bolditalic', display: KZ._('Bold Italic'), fontStyle: FontStyle.italic, weight: FontWeight.bold },
];
