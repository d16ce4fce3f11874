/*
 * Puts the live page together from header, panels, footer, overlays and menus, with the state read
 * from the stores. Input runs the other way: holding a panel or going back from a single camera
 * ends in an action on the stores, which then bring the page up to date. The menus are left out
 * until `useAfterFirstPicture` allows them.
 */
import { useEffect } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { BasePage } from '../../common/components/page/BasePage';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { PanelSelectionTypes } from '../../libs/video/PanelSelectionTypes';
import { OverlayContainer } from '../../overlays/OverlayContainer';
import { PanelGroupFrameBorder } from '../../overlays/PanelGroupFrameBorder';
import PanelStore from '../../stores/PanelStore';
import { pickForEmptyPanel } from '../cameras/openCameraPicker';
import { LiveFooter } from './LiveFooter';
import { LiveHeader } from './LiveHeader';
import { LivePanelView } from './LivePanelView';
import { LiveActionMenuContainer, LiveContextMenu, LiveScrollView } from './lateTools';
import { useAfterFirstPicture } from './useAfterFirstPicture';
import { useFirstPicture } from './useFirstPicture';

const { live } = PanelGroupTypes;

/**
 * Made once, outside the component, so that the overlays get the same array on each render.
 */
const GROUP_OVERLAYS = [<PanelGroupFrameBorder key="panel-group-frame-border" />];

/** Shows the cameras as they are now: page by page, or in one long list. */
export function LivePage() {
  const { focusSlot, enableDnD, searchSelection, isScrollView } = useStores(() => ({
    focusSlot: PanelStore.getFocusCamera(live)?.slot,
    enableDnD: PanelStore.enableDnD(),
    searchSelection: PanelStore.getSelection(live, PanelSelectionTypes.search) !== undefined,
    isScrollView: PanelStore.isScrollView(),
  }));
  useFirstPicture();
  const isAfterFirstPicture = useAfterFirstPicture();
  // Returns `leavePage` without calling it: React runs it as the clean-up when the page goes, and
  // the empty list keeps it from running at each change.
  useEffect(() => leavePage, []);

  const Panels = isScrollView ? LiveScrollView : LivePanelView;
  // `disableSwipe` is false only in the scroll view with no camera in focus. Slot 0 is a focus as
  // well, hence the comparison with `undefined`.
  return (
    <BasePage
      pageName="live"
      groupId={live}
      focusSlot={focusSlot}
      disableSwipe={!isScrollView || focusSlot !== undefined}
      header={
        <LiveHeader
          groupId={live}
          enableDnD={enableDnD}
          focusSlot={focusSlot}
          searchSelection={searchSelection}
          onFocusBack={endFocus}
        />
      }
      footer={<LiveFooter id={live} />}
    >
      <Panels
        id={live}
        expandedPanel={focusSlot}
        onPanelTap={pickForEmptyPanel}
        onTapHold={openContextMenu}
      />
      <OverlayContainer id={live} overlays={GROUP_OVERLAYS} />
      {isAfterFirstPicture && (
        <>
          <LiveActionMenuContainer panelGroup={live} />
          <LiveContextMenu isScrollView={isScrollView} onDismiss={closeContextMenu} />
        </>
      )}
    </BasePage>
  );
}

const endFocus = () => PanelActions.setFocusCamera({ groupId: live });

/**
 * The slot comes first, since the menu takes its title and rows from it; the other way round, it
 * could open for the panel that was held before.
 */
function openContextMenu(id: string, slot: number): void {
  PanelActions.setSelectedPanelSlot({ id, slot });
  ApplicationActions.setContextMenuDisplay(true);
}

const closeContextMenu = () => ApplicationActions.setContextMenuDisplay(false);

/** Nothing that belongs to the page may go on elsewhere. Tours would stay paused for a menu that nobody sees. */
function leavePage(): void {
  PanelActions.setEnableDnD.defer(false);
  ApplicationActions.setContextMenuDisplay.defer(false);
}
