import { PageSectionSelectItem } from '../../../common/pageSections/PageSectionSelectItem';

/** In points. */
const FontSizes = [8, 9, 10, 11, 12, 14, 16, 18, 20, 22, 24, 26, 28, 36, 48, 72];
const OPTIONS = FontSizes.map((size) => ({ key: size, display: String(size) }));

type FontSizeSelectItemProps = {
  disabled: boolean;
  fontSize?: number;
  onChoose: (size: number) => void;
};

/** The size of the text on the picture, as far as the picture has room for it. */
export const FontSizeSelectItem = ({ fontSize, ...item }: FontSizeSelectItemProps) => (
  <PageSectionSelectItem {...item} name={KZ.N_('Font Size')} options={OPTIONS} value={fontSize} />
);
