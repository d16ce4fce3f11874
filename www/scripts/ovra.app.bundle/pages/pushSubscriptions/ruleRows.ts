import * as KZWEB2 from '../../../api-v2';
import { Icons } from '../../common/icons/Icons';
import { narrowToServer } from '../../common/list/listState';
import { getRuleType, ruleIconTextValues, ruleIconTypes } from '../../libs/AnalyticRuleTypes';
import type { ListSortType } from '../../libs/SortUtils';
import AnalyticStore from '../../stores/AnalyticStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { follow } from '../../stores/aggregators/follow';
import { reachesPhone } from '../../stores/aggregators/reachesPhone';
import CameraStore from '../../stores/CameraStore';
import ServiceStore from '../../stores/ServiceStore';
import { getAnalyticRuleKey, getServerKey } from '../../types/StoreUtils';
import { SUBSCRIBED } from './subscriptionChoices';

type Rule = KZWEB2.AnalyticRule;

/** What a row shows of a rule. */
export type DescribedRule = {
  /** The subscription key. */
  id: string;
  /** The names of the rule, of its camera or microphone, and of its recorder. */
  lines: readonly string[];
  icon: string;
  /** What the icon stands for, if anything. */
  type?: string;
  isDisabled: boolean;
};

/** What a web service must be able to do. */
export const RULE_FEATURE = 'KZWEB2.AnalyticRule.pushNotificationSubscribe';

/** The rules of a list for what the user has chosen there. */
export function getRules(
  selection: string,
  ticked: ReadonlySet<string>,
  sort?: ListSortType,
): readonly DescribedRule[] {
  const rules = AnalyticStore.getAnalyticRules(sort).filter(
    ({ server }) => server && ServiceStore.apiMethodSupported(server.service, RULE_FEATURE),
  );
  const chosen =
    selection === SUBSCRIBED.key
      ? rules.filter((rule) => ticked.has(getAnalyticRuleKey(rule)))
      : narrowToServer(rules, selection, ({ server }) => (server ? getServerKey(server) : ''));
  return chosen.map(describeRule);
}

function describeRule(rule: Rule): DescribedRule {
  const type = getRuleType(rule);
  return {
    id: getAnalyticRuleKey(rule),
    lines: [
      rule.name,
      findRuleSource(rule)?.name ?? KZ._('Unknown Source'),
      rule.server ? follow(rule.server).name : '',
    ],
    icon: type ? Icons[ruleIconTypes[type]] : Icons.analyticDefault,
    type: type && KZ._(ruleIconTextValues[type]),
    isDisabled: !reachesPhone(rule.server?.service),
  };
}

function findRuleSource({ server, sourceId }: Rule): KZWEB2.Camera | KZWEB2.AudioDevice | undefined {
  if (!server || !sourceId) return undefined;
  return sourceId instanceof KZWEB2.AssociatedAudioSource
    ? AudioDeviceStore.getAudioDevice(server, sourceId.id)
    : CameraStore.getSourceCameraById(server, sourceId.id);
}
