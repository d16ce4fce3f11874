import type * as KZWEB2 from '../../../api-v2';
import { classNames } from '../../libs/classNames';
import { getPanelPlaces, toStyle } from '../../libs/video/panelPlaces';
import styles from './LayoutThumbnail.module.css';

type LayoutThumbnailProps = {
  layout: KZWEB2.Layout;
  /** The numbers of the panels that are marked, from 0. */
  selectedSlots?: readonly number[];
  className?: string;
};

/** A layout in miniature. It fills the box that its class gives. */
export const LayoutThumbnail = ({ layout, selectedSlots = [], className }: LayoutThumbnailProps) => (
  <span className={classNames(styles.layout, className)}>
    {getPanelPlaces(layout).map((place, slot) => (
      <span
        // biome-ignore lint/suspicious/noArrayIndexKey: a panel is known by its number.
        key={slot}
        data-selected={selectedSlots.includes(slot) || undefined}
        style={toStyle(place)}
      />
    ))}
  </span>
);
