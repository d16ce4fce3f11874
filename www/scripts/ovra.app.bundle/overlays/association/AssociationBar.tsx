import { type ReactNode, type Ref, useState } from 'react';
import * as KZWEB2 from '../../../api-v2';
import { rgbaForColorAndOpacity } from '../../common/utils/color';
import styles from './AssociationBar.module.css';
import { getEdge } from './edges';

type AssociationBarProps = {
  association: KZWEB2.Association;
  /** Hidden, it takes no room and no input. */
  isShown?: boolean;
  children: ReactNode;
  ref?: Ref<HTMLDivElement>;
};

/** The strip along an edge of a panel, in the colour that its recorder has for it. */
export function AssociationBar({ association, isShown = true, children, ref }: AssociationBarProps) {
  const [last, setLast] = useState({ isShown, showings: 1 });
  if (isShown !== last.isShown) setLast({ isShown, showings: last.showings + Number(isShown) });
  const { position, bgColor, opacity } = association;
  return (
    <div ref={ref} className={styles.bar} data-edge={getEdge(association)} inert={!isShown}>
      <div
        key={last.showings} // a button that has come back under a finger takes no press at once
        className={styles.strip}
        style={{ background: rgbaForColorAndOpacity(bgColor, opacity) }}
      >
        {position !== KZWEB2.overlayPosition.none && children}
      </div>
    </div>
  );
}
