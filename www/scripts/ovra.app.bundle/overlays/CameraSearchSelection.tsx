/*
 * Adds a tick box over a panel while its group has a search selection and the user may search the
 * camera, and draws the children either way.
 */
import { late } from '../common/late';
import { useStores } from '../libs/useStores';
import { PanelSelectionTypes } from '../libs/video/PanelSelectionTypes';
import { may } from '../stores/aggregators/may';
import PanelStore from '../stores/PanelStore';
import type { OverlayProps } from './OverlayProps';

export const SearchTick = late(async () => (await import('./SearchTick')).SearchTick);

/** Covers the panel with a box to tick while the user chooses cameras for a search. */
export function CameraSearchSelection({ id = '', camera, slot = 0, children }: Partial<OverlayProps>) {
  // A selection without any panel still counts: only `undefined` means that nobody is choosing.
  const isOffered = useStores(
    () =>
      PanelStore.getSelection(id, PanelSelectionTypes.search) !== undefined &&
      camera !== undefined &&
      may('search', camera),
  );
  return (
    <>
      {camera && isOffered && <SearchTick groupId={id} camera={camera} slot={slot} />}
      {children}
    </>
  );
}
