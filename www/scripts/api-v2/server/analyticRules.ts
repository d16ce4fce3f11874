import {
  AnalyticRule,
  AnalyticRuleOSDConfig,
  AssociatedAudioSource,
  AssociatedCameraSource,
  EventMetadataTemplate,
} from '../events';
import { analyticRuleSourceType } from '../head/eventTypes';
import { urls } from '../head/urls';
import { askForNewerList } from '../request/askForNewerList';
import type { Callback } from '../request/call';
import { getErrorText } from '../request/errorText';
import {
  flagOf,
  idOf,
  listOf,
  needed,
  numberOf,
  type Read,
  type Reader,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';
import { RGBA } from '../util/colour';

const colourOf: Reader<string | number> = (sent) => (typeof sent === 'number' ? sent : textOf(sent));

const ruleRecord = recordOf({
  ruleId: needed(numberOf),
  deviceId: numberOf,
  name: textOf,
  sourceType: numberOf,
  sourceId: recordOf({ id: needed(idOf) }),
  metadataEnabled: flagOf,
  osdInfo: recordOf({
    bgColor: colourOf,
    bgOpacity: numberOf,
    borderColor: colourOf,
    borderOpacity: numberOf,
  }),
  /** Some recorders leave the list out. */
  metadataTemplates: listOf(recordOf({ key: textOf, valueType: numberOf })),
});

type RuleDetails = Read<typeof ruleRecord>;

export function getAnalyticRules(server: Server, callback: Callback<[AnalyticRule[]]>): void {
  const read = (reply: Sent): [AnalyticRule[]] => [
    readList(reply, 'rules', ruleRecord).map((rule) => readRule(rule, server)),
  ];
  const request = { path: urls.analyticRules, data: { s: server.sessionId } };
  askForNewerList(server.service, request, callback, read, { explain: getErrorText });
}

const readRule = (rule: RuleDetails, server: Server): AnalyticRule =>
  new AnalyticRule(
    server,
    rule.ruleId,
    rule.deviceId,
    readSource(rule),
    rule.name,
    readColours(rule),
    rule.metadataEnabled,
    rule.metadataTemplates?.map(({ key, valueType }) => new EventMetadataTemplate(key, valueType)),
  );

function readSource({ sourceType, sourceId }: RuleDetails) {
  if (!sourceId) return null;
  if (sourceType === analyticRuleSourceType.camera) return new AssociatedCameraSource(sourceId.id);
  if (sourceType === analyticRuleSourceType.audio) return new AssociatedAudioSource(sourceId.id);
  return null;
}

function readColours({ osdInfo }: RuleDetails): AnalyticRuleOSDConfig {
  if (!osdInfo) return new AnalyticRuleOSDConfig();
  const { bgColor = '', bgOpacity = 0, borderColor = '', borderOpacity = 0 } = osdInfo;
  return new AnalyticRuleOSDConfig(RGBA(bgColor, bgOpacity), RGBA(borderColor, borderOpacity));
}
