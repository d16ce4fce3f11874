/*
 * Draws the top of the drawer, with two numbers that it reads from the stores itself, so they
 * change while the drawer is open. Taps are handed to the caller, which opens the page and closes
 * the drawer.
 */
import mark from '../../../images/mark.svg';
import { Button } from '../common/buttons/Button';
import { IconButton } from '../common/buttons/IconButton';
import { Icon } from '../common/icons/Icon';
import { Icons } from '../common/icons/Icons';
import textStyles from '../common/texts.module.css';
import { useAlertCount } from '../header/useAlertCount';
import { formatString } from '../libs/UiUtils';
import { useStores } from '../libs/useStores';
import { getConnectedServers } from '../stores/aggregators/Server';
import styles from './NavigationDrawerHeader.module.css';

type NavigationDrawerHeaderProps = { onManageServers: () => void; onShowAlerts: () => void };

/** The product's name, and how the system is doing. */
export function NavigationDrawerHeader({ onManageServers, onShowAlerts }: NavigationDrawerHeaderProps) {
  // Hands out the count rather than the list, so the result is a plain number that can be compared
  // by value.
  const serverCount = useStores(() => getConnectedServers().length);
  const alertCount = useAlertCount();

  // The texts are translated with `{0}` still in them and filled in afterwards, so one translation
  // serves every number. The bell carries its count twice, in the label and on the badge.
  return (
    <div className={styles.header}>
      <div className={styles.product}>
        <img src={mark} alt="" width={36} height={36} draggable={false} />
        <span className={textStyles.oneLine}>{OemContent.productName}</span>
      </div>
      <p className={styles.servers}>{formatString(KZ._('{0} Servers Connected'), [serverCount])}</p>
      <Button shape="circle" className={styles.manage} onTap={onManageServers}>
        <span>{KZ._('Manage Servers')}</span>
      </Button>
      <div className={styles.bell}>
        <IconButton
          label={formatString(KZ._('System alerts: {0}'), [alertCount])}
          displayBadge
          badgeCount={alertCount}
          onTap={onShowAlerts}
        >
          <Icon icon={Icons.notifications} />
        </IconButton>
      </div>
    </div>
  );
}
