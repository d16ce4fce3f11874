/*
 * Draws one display as a row and offers a text test that needs no rendering. Tick, message and
 * usability are read from the stores; a tap only fires an action, so the row's look follows
 * VideoPushStore and not a state of its own. Row and text test share `describe`, which keeps what
 * is matched in step with the name and web service shown.
 */
import * as KZWEB2 from '../../../api-v2';
import VideoPushActions from '../../actions/VideoPushActions';
import { CheckboxIcon } from '../../common/icons/CheckboxIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';
import VideoPushStore from '../../stores/VideoPushStore';
import { canShow } from './canShow';
import { FullscreenButton } from './FullscreenButton';
import { VideoPushMessageStatus } from './VideoPushMessageStatus';
import styles from './VideoPushTargetsListItem.module.css';

/** A display, which a tap ticks. */
export function VideoPushTargetsListItem({ target }: { target: KZWEB2.VideoPushTarget }) {
  // While no content is stored, `canShow` is false, so the row is dimmed and can't be newly
  // ticked.
  const { lines, isSelected, isDisabled, sent } = useStores(() => ({
    lines: describe(target),
    isSelected: VideoPushStore.isTargetSelected(target),
    isDisabled: !canShow(target, VideoPushStore.getTargetContent()),
    sent: VideoPushStore.getMessageForTarget(target),
  }));
  const hasFullScreen = target.capabilities.includes(KZWEB2.VideoPushCapabilities.liveFullScreen);
  const toggle = () =>
    isSelected ? VideoPushActions.unselectTarget(target) : VideoPushActions.selectTarget(target);
  return (
    <ListItem
      left={<CheckboxIcon selected={isSelected} className={styles.box} />}
      lines={[...lines, <VideoPushMessageStatus key="status" sent={sent} />]}
      right={hasFullScreen && <FullscreenButton target={target} disabled={isDisabled} />}
      selected={isSelected}
      isOn={isSelected}
      dimmed={isDisabled}
      disabled={isDisabled && !isSelected} // a tick can always be taken back
      onTap={toggle}
    />
  );
}

/** Whether the row shows a text, wherever its message may be. */
VideoPushTargetsListItem.containsText = (target: KZWEB2.VideoPushTarget, text: string): boolean =>
  matchesText([...describe(target), formatString(KZ._('Status: {0}'), [''])], text);

/**
 * Several recorders still give one name, that of the first one's web service; a display without
 * recorders gets a blank second line.
 */
const describe = ({ name, servers }: KZWEB2.VideoPushTarget): string[] => [
  name,
  servers[0] ? follow(servers[0].service).name : '',
];
