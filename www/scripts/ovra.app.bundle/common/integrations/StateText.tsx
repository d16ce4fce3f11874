import * as KZWEB2 from '../../../api-v2';
import { findUnnamedState } from '../../libs/securityIntegrations/sensorTexts';
import { useStores } from '../../libs/useStores';
import { INTEGRATION_STORES } from '../../stores/aggregators/SecurityIntegrations';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import { Icon } from '../icons/Icon';
import { Icons } from '../icons/Icons';
import { getStatusText, getStatusTone, type StatefulItem } from './getStatusText';
import styles from './StateText.module.css';

type StateTextProps = {
  item: StatefulItem;
  /** Only the state, and grey while there is nothing to tell. */
  isQuiet?: boolean;
};

/** The state of a sensor or a soft trigger in its colour, and whether an action is on its way there. */
export function StateText({ item, isQuiet = false }: StateTextProps) {
  const { text, tone, unnamed, isSending } = useStores(INTEGRATION_STORES, () => ({
    text: getStatusText(item),
    tone: getStatusTone(item),
    unnamed: item instanceof KZWEB2.Trigger ? undefined : findUnnamedState(item),
    isSending: !isQuiet && isActedOn(item),
  }));
  return (
    <>
      {unnamed && <Mark state={unnamed} />}
      <span className={styles[isQuiet && tone === 'normal' ? 'unknown' : tone]}>{text}</span>
      {isSending && ` ${KZ._('(Sending Action)')}`}
    </>
  );
}

const isActedOn = (item: StatefulItem): boolean =>
  item instanceof KZWEB2.Trigger
    ? SoftTriggerStore.isBeingSwitched(item)
    : SecurityIntegrationsStore.isSensorPerformingAction(item);

/** Says what the words leave to their colour. */
const Mark = ({ state }: { state: 'alarmed' | 'alerted' }) => (
  <span role="img" aria-label={state === 'alarmed' ? KZ._('Alarm') : KZ._('Alert')} className={styles[state]}>
    <Icon icon={state === 'alarmed' ? Icons.error : Icons.notifications} className={styles.mark} />
  </span>
);
