/*
 * Offers the fonts for the on-screen text, each drawn in its own typeface. A font is a name
 * together with a family, and the family serves as a fallback when the preview is styled. The
 * dialog knows only the name as its key, so the family is looked up again when the user has
 * chosen.
 */
import { PageSectionSelectDialogItem } from '../../../common/pageSections/PageSectionSelectDialogItem';
import { PageSectionSelectItem } from '../../../common/pageSections/PageSectionSelectItem';
import { FontFamily, generateFontStyle, SupportedFonts } from '../../../libs/video/OSD';
import type { Option } from '../../../types/Option';

/**
 * The key is the font's name as it is sent to the recorder.
 */
type FontOption = Option<string> & { family: FontFamily };

type FontSelectItemProps = {
  disabled: boolean;
  /** As the recorder names it. */
  font?: string;
  /**
   * Matters for a font that isn't on offer, whose family can't be looked up in the list below.
   */
  family?: FontFamily;
  onChoose: (font: string, family: FontFamily) => void;
};

/** The font of the text on the picture. A recorder may have one that isn't on offer here: it stays in the list. */
export function FontSelectItem({
  disabled,
  font,
  family = FontFamily.default,
  onChoose,
}: FontSelectItemProps) {
  const offered = getFonts();
  // An unknown font counts as offered, so that no row without a name is added while the recorder
  // hasn't answered.
  const isOffered = font === undefined || offered.some(({ key }) => key === font);
  // A recorder that names a font outside the thirteen on offer gets a list of fourteen, its own
  // first, with the plain name as its text. Otherwise the row would have a value that none of its
  // options matches.
  const options = isOffered ? offered : [{ key: font, display: font, family }, ...offered];
  const choose = (chosen: string) => {
    // Searches the extended list, so that the recorder's own font can be chosen again and keeps
    // its family.
    const option = options.find(({ key }) => key === chosen);
    if (option) onChoose(chosen, option.family);
  };
  return (
    <PageSectionSelectItem
      name={KZ.N_('Font')}
      options={options}
      value={font}
      disabled={disabled}
      renderOption={({ key, display, family }: FontOption, isSelected, onTap) => (
        <PageSectionSelectDialogItem
          description={<span style={{ fontFamily: generateFontStyle(key, family) }}>{display}</span>}
          value={key}
          isSelected={isSelected}
          onTap={onTap}
        />
      )}
      onChoose={choose}
    />
  );
}

/**
 * The family beside each name is what the caller receives with it, so a new font needs a fitting
 * one.
 */
const getFonts = (): FontOption[] => [
  { key: SupportedFonts.arial, display: KZ._('Arial'), family: FontFamily.swiss },
  { key: SupportedFonts.arialBlack, display: KZ._('Arial Black'), family: FontFamily.swiss },
  { key: SupportedFonts.comicSans, display: KZ._('Comic Sans MS'), family: FontFamily.script },
  { key: SupportedFonts.courier, display: KZ._('Courier New'), family: FontFamily.teletype },
  { key: SupportedFonts.georgia, display: KZ._('Georgia'), family: FontFamily.roman },
  { key: SupportedFonts.impact, display: KZ._('Impact'), family: FontFamily.decorative },
  { key: SupportedFonts.lucidaConsole, display: KZ._('Lucida Console'), family: FontFamily.teletype },
  { key: SupportedFonts.lucida, display: KZ._('Lucida Sans Unicode'), family: FontFamily.swiss },
  { key: SupportedFonts.palatino, display: KZ._('Palatino Linotype'), family: FontFamily.roman },
  { key: SupportedFonts.tahoma, display: KZ._('Tahoma'), family: FontFamily.swiss },
  { key: SupportedFonts.times, display: KZ._('Times New Roman'), family: FontFamily.roman },
  { key: SupportedFonts.trebuchet, display: KZ._('Trebuchet MS'), family: FontFamily.swiss },
  { key: SupportedFonts.verdana, display: KZ._('Verdana'), family: FontFamily.swiss },
];
