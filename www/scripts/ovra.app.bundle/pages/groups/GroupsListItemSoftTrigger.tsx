import * as KZWEB2 from '../../../api-v2';
import { SoftTriggerListItem } from '../../lists/softtriggers/SoftTriggerListItem';

type GroupsListItemSoftTriggerProps = { softTrigger: KZWEB2.Trigger };

/** A soft trigger of a group. Its switch follows what the recorder reports, whoever has switched it. */
export const GroupsListItemSoftTrigger = ({ softTrigger }: GroupsListItemSoftTriggerProps) => (
  <SoftTriggerListItem softTrigger={softTrigger} isOn={isReportedOn} />
);

const isReportedOn = ({ state }: KZWEB2.Trigger): boolean => state === KZWEB2.triggerState.on;

GroupsListItemSoftTrigger.containsText = SoftTriggerListItem.containsText;
