import * as KZWEB2 from '../../../api-v2';
import { findUnnamedState } from '../../libs/securityIntegrations/sensorTexts';
import { useStores } from '../../libs/useStores';
import { findOpenLock, isActedOn } from '../../stores/aggregators/SecurityIntegrations';
import { Icon } from '../icons/Icon';
import { Icons } from '../icons/Icons';
import { getStatusText, getStatusTone, type StatefulItem, type StatusTone } from './getStatusText';
import styles from './StateText.module.css';

type StateTextProps = {
  item: StatefulItem;
  /** Grey while there is nothing to tell. */
  isQuiet?: boolean;
};

/**
 * The state of a sensor or a soft trigger in its colour, and whether an action is on its way there. It takes as many lines
 * as it needs, also in a row: how old it is stands at its end.
 */
export function StateText({ item, isQuiet = false }: StateTextProps) {
  const { text, tone, unnamed, openLock, isSending } = useStores(() => ({
    text: getStatusText(item),
    tone: getStatusTone(item),
    unnamed: item instanceof KZWEB2.Trigger ? undefined : findUnnamedState(item),
    openLock: item instanceof KZWEB2.Trigger ? undefined : findOpenLock(item),
    isSending: isActedOn(item),
  }));
  return (
    <span className={styles.state}>
      {unnamed && (
        <Mark
          name={unnamed === 'alarmed' ? KZ._('Alarm') : KZ._('Alert')}
          icon={markIcons[unnamed]}
          tone={unnamed}
        />
      )}
      {openLock && <Mark name={KZ._(openLock)} icon={Icons.unlock} tone={tone} />}
      <span className={styles[isQuiet && tone === 'normal' ? 'unknown' : tone]}>{text}</span>
      {isSending && ` ${KZ._('(Sending Action)')}`}
    </span>
  );
}

/** The state of a door, and of what belongs to it. */
export const DoorState = ({ item }: { item: StatefulItem }) => (
  <span className={styles.state}>
    {KZ._('Status:')} <StateText item={item} />
  </span>
);

const markIcons = { alarmed: Icons.error, alerted: Icons.notifications };

type MarkProps = { name: string; icon: string; tone: StatusTone };

/** Says what the words leave out. */
const Mark = ({ name, icon, tone }: MarkProps) => (
  <span role="img" aria-label={name} className={styles[tone]}>
    <Icon icon={icon} className={styles.mark} />
  </span>
);
