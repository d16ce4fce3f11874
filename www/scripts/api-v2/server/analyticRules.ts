import {
  AnalyticRule,
  AnalyticRuleOSDConfig,
  AssociatedAudioSource,
  AssociatedCameraSource,
  EventMetadataTemplate,
} from '../events';
import { analyticRuleSourceType } from '../head/eventTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { countOf, nameOf, recordsOf } from '../request/damagedReply';
import { getErrorText } from '../request/errorText';
import type { Server } from '../Server';
import { RGBA } from '../util/colour';

type RuleReply = {
  ruleId: number;
  deviceId: number;
  name?: string;
  sourceType?: number;
  sourceId?: { id: ItemId } | null;
  metadataEnabled?: boolean;
  osdInfo?: { bgColor?: string; bgOpacity?: number; borderColor?: string; borderOpacity?: number } | null;
  /** Some recorders leave the list out. */
  metadataTemplates?: { key: string; valueType: number }[];
};

export function getAnalyticRules(server: Server, callback: Callback<[AnalyticRule[]]>): void {
  const read = ({ rules }: { rules?: RuleReply[] }): [AnalyticRule[]] => [
    recordsOf(listOf(rules)).map((rule) => readRule(rule, server)),
  ];
  const request = { path: urls.analyticRules, data: { s: server.sessionId } };
  call(server.service, request, callback, read, { list: 'rules', explain: getErrorText });
}

const readRule = (rule: RuleReply, server: Server): AnalyticRule =>
  new AnalyticRule(
    server,
    countOf(rule.ruleId),
    countOf(rule.deviceId),
    readSource(rule),
    nameOf(rule.name),
    readColours(rule),
    rule.metadataEnabled,
    recordsOf(rule.metadataTemplates).map(
      ({ key, valueType }) => new EventMetadataTemplate(nameOf(key), countOf(valueType)),
    ),
  );

function readSource({ sourceType, sourceId }: RuleReply) {
  if (!sourceId) return null;
  if (sourceType === analyticRuleSourceType.camera) return new AssociatedCameraSource(sourceId.id);
  if (sourceType === analyticRuleSourceType.audio) return new AssociatedAudioSource(sourceId.id);
  return null;
}

function readColours({ osdInfo }: RuleReply): AnalyticRuleOSDConfig {
  if (!osdInfo) return new AnalyticRuleOSDConfig();
  const { bgColor, bgOpacity, borderColor, borderOpacity } = osdInfo;
  return new AnalyticRuleOSDConfig(
    RGBA(nameOf(bgColor), Number(bgOpacity) || 0),
    RGBA(nameOf(borderColor), Number(borderOpacity) || 0),
  );
}
