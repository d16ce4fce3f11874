import type * as KZWEB2 from '../../api-v2';

/** What a rule looks for, as far as the application has a picture and a name for it. */
export const analyticRuleTypes = {
  audio: 'audio',
  blurDetection: 'blur_detection',
  boundingBox: 'bounding_box',
  boundingBoxPerson: 'bounding_box_person',
  direction: 'direction',
  faceDetection: 'face_detection',
  faceRecognition: 'face_recognition',
  licensePlate: 'license_plate',
  lineCross: 'line_cross',
  motionDetection: 'motion_detection',
  objectDetection: 'object_detection',
  tampering: 'tampering',
} as const;

export type AnalyticRuleType = (typeof analyticRuleTypes)[keyof typeof analyticRuleTypes];

/** The name in `Icons` for each type. A rule without a type has `analyticDefault`. */
export const ruleIconTypes = {
  audio: 'speakerOn',
  blur_detection: 'analyticBlurDetection',
  bounding_box: 'analyticBoundingBox',
  bounding_box_person: 'analyticBoundingBoxPerson',
  direction: 'analyticDirection',
  face_detection: 'analyticFaceDetection',
  face_recognition: 'analyticFaceRecognition',
  license_plate: 'analyticLicensePlate',
  line_cross: 'analyticLineCross',
  motion_detection: 'analyticMotionDetection',
  object_detection: 'analyticObjectDetection',
  tampering: 'analyticTampering',
} as const satisfies Readonly<Record<AnalyticRuleType, string>>;

/** The name of each type, to be translated where it is shown. */
export const ruleIconTextValues: Readonly<Record<AnalyticRuleType, string>> = {
  audio: KZ.N_('Audio Recognition'),
  blur_detection: KZ.N_('Blur Detection'),
  bounding_box: KZ.N_('Bounding Box'),
  bounding_box_person: KZ.N_('Bounding Box Person'),
  direction: KZ.N_('Direction Detection'),
  face_detection: KZ.N_('Face Detection'),
  face_recognition: KZ.N_('Face Recognition'),
  license_plate: KZ.N_('License Plate Detection'),
  line_cross: KZ.N_('Line Cross Detection'),
  motion_detection: KZ.N_('Motion Detection'),
  object_detection: KZ.N_('Object Detection'),
  tampering: KZ.N_('Tamper Detection'),
};

/** What the events of a rule tell. They name it by these keys. */
export const ruleEventMetaDataTypes = {
  /** The outline of what was detected, as well-known text. */
  BoundingBox: 0,
  AlertScenario: 1,
  AlertType: 2,
  AlertZone: 3,
  ObjectId: 4,
  ObjectType: 5,
  /** The `guid` of the case about the person who was recognised. */
  PersonKey: 6,
} as const;

export type RuleEventMetadataKey = keyof typeof ruleEventMetaDataTypes;

/** What a rule looks for, as its events tell: a person, another object, or nothing that is known. */
export function getRuleType({ metadataTemplates }: KZWEB2.AnalyticRule): AnalyticRuleType | undefined {
  const has = (wanted: RuleEventMetadataKey) => metadataTemplates.some(({ key }) => key === wanted);
  if (!has('BoundingBox')) return undefined;
  return has('PersonKey') ? analyticRuleTypes.boundingBoxPerson : analyticRuleTypes.boundingBox;
}
