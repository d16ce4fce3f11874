import { useState } from 'react';
import { late } from '../../common/late';
import type { OverlayProps } from '../OverlayProps';
import { AssociationArea } from './AssociationArea';
import { useAssociation } from './useAssociation';

const FocusBar = late(async () => (await import('./FocusBar')).FocusBar);

/** Loads the bar before a panel gets into focus. */
export const preloadFocusBar = (): void => void FocusBar.preload();

/** Lies over the panel in focus, with all that belongs to its camera. */
export function FullAssociationBar({ children, ...place }: Partial<OverlayProps>) {
  const association = useAssociation(place, true);
  const [isLate] = useState(association === undefined);
  const panelGroup = place.id ?? '';
  return (
    <AssociationArea
      bar={association && <FocusBar association={association} panelGroup={panelGroup} isLate={isLate} />}
    >
      {children}
    </AssociationArea>
  );
}
