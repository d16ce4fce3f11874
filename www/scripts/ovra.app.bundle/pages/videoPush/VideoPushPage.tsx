import { useEffect } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { BasePage } from '../../common/components/page/BasePage';
import { EventMonitorBar } from '../../footer/EventMonitorBar';
import { TourProgressBar } from '../../footer/TourProgressBar';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { LiveActionMenuContainer } from '../../overlays/actionmenu/LiveActionMenuContainer';
import { LivePanelGroup } from '../../panels/LivePanelGroup';
import { preloadDragLayer } from '../../panels/PanelGroup';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import { giveWayToEvents, isComingBack } from './giveWayToEvents';
import { VideoPushContextMenu } from './VideoPushContextMenu';
import { VideoPushHeader } from './VideoPushHeader';
import styles from './VideoPushPage.module.css';

const { videoPush } = PanelGroupTypes;

// The page loads long before it opens: by then, an update of the web service may have removed this file.
preloadDragLayer();

/** Shows what others have sent to this device. It opens by itself when something comes. */
export function VideoPushPage() {
  const focusSlot = useStores(() => PanelStore.getFocusCamera(videoPush)?.slot);
  useEffect(() => leavePage, []);
  useEffect(giveWayToEvents, []);

  return (
    <BasePage
      pageName="video-push"
      groupId={videoPush}
      focusSlot={focusSlot}
      header={<VideoPushHeader groupId={videoPush} focusSlot={focusSlot} onFocusBack={endFocus} />}
      footer={
        <>
          <TourProgressBar id={videoPush} />
          <EventMonitorBar id={videoPush} />
        </>
      }
    >
      <div className={styles.panels}>
        <LivePanelGroup id={videoPush} expandedPanel={focusSlot} onTapHold={openContextMenu} />
      </div>
      <LiveActionMenuContainer panelGroup={videoPush} isAlwaysShown />
      <VideoPushContextMenu onDismiss={closeContextMenu} />
    </BasePage>
  );
}

const endFocus = () => PanelActions.setFocusCamera({ groupId: videoPush });

function openContextMenu(id: string, slot: number): void {
  PanelActions.setSelectedPanelSlot({ id, slot });
  ApplicationActions.setContextMenuDisplay(true);
}

const closeContextMenu = () => ApplicationActions.setContextMenuDisplay(false);

/** Whoever comes back doesn't expect sound, but after an event all is as before. React also ends the effects of a page that stays. */
function leavePage(): void {
  if (ApplicationStore.getCurrentPageInfo().pageId === PageTypes.videoPush) return;
  if (!isComingBack()) PanelActions.removeAudioInput.defer(videoPush);
  ApplicationActions.setContextMenuDisplay.defer(false);
}
