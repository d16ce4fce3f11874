import * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import { INTEGRATION_STORES } from '../../stores/aggregators/SecurityIntegrations';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getStatusText, getStatusTone, type StatefulItem } from './getStatusText';
import styles from './StateText.module.css';

type StateTextProps = {
  item: StatefulItem;
  /** Only the state, and grey while there is nothing to tell. */
  isQuiet?: boolean;
};

/** The state of a sensor or a soft trigger in its colour, and whether an action is on its way there. */
export function StateText({ item, isQuiet = false }: StateTextProps) {
  const { text, tone, isSending } = useStores(INTEGRATION_STORES, () => ({
    text: getStatusText(item),
    tone: getStatusTone(item),
    isSending: !isQuiet && isActedOn(item),
  }));
  return (
    <>
      <span className={styles[isQuiet && tone === 'normal' ? 'old' : tone]}>{text}</span>
      {isSending && ` ${KZ._('(Sending Action)')}`}
    </>
  );
}

const isActedOn = (item: StatefulItem): boolean =>
  !(item instanceof KZWEB2.Trigger) && SecurityIntegrationsStore.isSensorPerformingAction(item);
