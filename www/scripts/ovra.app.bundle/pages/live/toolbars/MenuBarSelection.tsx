/*
 * Draws the menu behind View More and carries out its commands. Which rows there are follows from
 * the permission to push video and from the layout; Fullscreen is there in either case. A tap goes
 * straight to an action, and the page that reacts to the stores does the rest.
 */
import ApplicationActions from '../../../actions/ApplicationActions';
import PanelActions from '../../../actions/PanelActions';
import UiStateActions from '../../../actions/UiStateActions';
import { SimpleMenu } from '../../../common/components/menus/SimpleMenu';
import { SimpleMenuItem } from '../../../common/components/menus/SimpleMenuItem';
import { Icon } from '../../../common/icons/Icon';
import { Icons } from '../../../common/icons/Icons';
import { PageTypes } from '../../../libs/PageTypes';
import { useStores } from '../../../libs/useStores';
import PanelStore from '../../../stores/PanelStore';
import PermissionsStore from '../../../stores/PermissionsStore';
import { Permission } from '../../../types/Permission';
import styles from './MenuBarSelection.module.css';

/** What is rarely done on the live page. Each row takes the tool bar away, and the menu with it. */
export function MenuBarSelection({ onDismiss }: { onDismiss?: () => void }) {
  // Both are watched while the menu is open, so a row comes or goes without the menu being opened
  // anew.
  const { canPush, isScrollView } = useStores(() => ({
    canPush: PermissionsStore.getAppPermissions().hasPermission(Permission.live.videoPush),
    isScrollView: PanelStore.isScrollView(),
  }));
  return (
    <SimpleMenu position="top-right" positionAutoAdjust label={KZ._('View More')} onDismiss={onDismiss}>
      {canPush && <Item icon={Icons.videoPush} text={KZ._('Video Push')} onTap={chooseTarget} />}
      <Item icon={Icons.fullscreen} text={KZ._('Fullscreen')} onTap={enterFullScreen} />
      {!isScrollView && <Item icon={Icons.editPanels} text={KZ._('Edit Panels')} onTap={startEditing} />}
    </SimpleMenu>
  );
}

/**
 * None of the three commands calls onDismiss: the menu closes because the tool bar around it goes.
 */
const chooseTarget = () => ApplicationActions.changePage(PageTypes.videoPushTargetList);
const enterFullScreen = () => UiStateActions.setFullScreen(true);
const startEditing = () => PanelActions.setEnableDnD(true);

/**
 * The text has to stay the last child, after the icon: the test of the tool bar reads a row's
 * label from there.
 */
const Item = ({ icon, text, onTap }: { icon: string; text: string; onTap: () => void }) => (
  <SimpleMenuItem onTap={onTap} className={styles.item}>
    <Icon icon={icon} className={styles.icon} />
    {text}
  </SimpleMenuItem>
);
