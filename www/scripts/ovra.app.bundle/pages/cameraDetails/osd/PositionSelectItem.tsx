/*
 * Lets the user choose a place at the top or bottom of the picture, or none at all. The Position
 * value is the key, so it needs no conversion on the way in or out.
 */
import { PageSectionSelectItem } from '../../../common/pageSections/PageSectionSelectItem';
import { Position } from '../../../libs/video/OSD';

type PositionSelectItemProps = {
  disabled: boolean;
  position?: Position;
  onChoose: (position: Position) => void;
};

/** Where on the picture the text stands. */
export const PositionSelectItem = ({ position, ...item }: PositionSelectItemProps) => (
  <PageSectionSelectItem {...item} name={KZ.N_('Position')} options={getPositions()} value={position} />
);

/**
 * None is a choice like the others, but it locks the remaining rows of the section until a place
 * is chosen again.
 */
const getPositions = () => [
  { key: Position.none, display: KZ._('None') },
  { key: Position.topLeft, display: KZ._('Top Left') },
  { key: Position.topCenter, display: KZ._('Top Center') },
  { key: Position.topRight, display: KZ._('Top Right') },
  { key: Position.bottomLeft, display: KZ._('Bottom Left') },
  { key: Position.bottomCenter, display: KZ._('Bottom Center') },
  { key: Position.bottomRight, display: KZ._('Bottom Right') },
];
