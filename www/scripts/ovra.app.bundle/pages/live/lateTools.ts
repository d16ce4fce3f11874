/*
 * Wraps the parts of the live page that its first picture can do without, so that their code is
 * loaded apart from it. The tools share one module, while the scroll view has its own.
 */
import { late } from '../../common/late';
import { preloadItemsMenu } from '../../header/ToolbarItemsMenuButton';
import { preloadOverlays } from '../../overlays/getOverlays';
import { preloadZoom } from '../../panels/useZoom';

/**
 * The module loader keeps what it has imported, so however many tools call this, the module is
 * loaded once.
 */
const load = () => import('./tools');

export const AudioSearchSelection = late(async () => (await load()).AudioSearchSelection);
export const DragDropToolbar = late(async () => (await load()).DragDropToolbar);
export const FocusToolbar = late(async () => (await load()).FocusToolbar);
export const LiveActionMenuContainer = late(async () => (await load()).LiveActionMenuContainer);
export const LiveContextMenu = late(async () => (await load()).LiveContextMenu);
export const MenuBarSelection = late(async () => (await load()).MenuBarSelection);
export const SearchSelectionToolbar = late(async () => (await load()).SearchSelectionToolbar);
export const StopDnDToolbar = late(async () => (await load()).StopDnDToolbar);
export const TourProgressBar = late(async () => (await load()).TourProgressBar);

export const LiveScrollView = late(async () => (await import('./LiveScrollView')).LiveScrollView);

/** Loads what the first picture could do without, so that no tap waits for it. */
export function preloadTools(): void {
  // The tools that are not named here come from the same module, so its code is there for them
  // too. The scroll view is not fetched.
  for (const tool of [
    DragDropToolbar,
    FocusToolbar,
    MenuBarSelection,
    SearchSelectionToolbar,
    StopDnDToolbar,
  ])
    void tool.preload();
  preloadItemsMenu();
  preloadOverlays();
  void preloadZoom();
}
