import { late } from '../../common/late';
import type { OverlayProps } from '../OverlayProps';
import { AssociationArea } from './AssociationArea';
import { useAssociation } from './useAssociation';

const StatusBar = late(async () => (await import('./StatusBar')).StatusBar);

/** Shows over a panel what is active of all that belongs to its camera. */
export function AssociationStatus({ children, ...place }: Partial<OverlayProps>) {
  const association = useAssociation(place);
  const hasItems = association !== undefined && association.items.length > 0;
  return (
    <AssociationArea bar={hasItems && <StatusBar association={association} panelGroup={place.id ?? ''} />}>
      {children}
    </AssociationArea>
  );
}
