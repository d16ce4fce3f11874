import { useSyncExternalStore } from 'react';
import { PageSectionMultiSelectItem } from '../../../common/pageSections/PageSectionMultiSelectItem';
import { type Content, Template } from '../../../libs/video/OSD';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import { generateFormatters } from '../../../stores/aggregators/generateFormatters';
import FrameStore from '../../../stores/FrameStore';
import type { Camera } from '../../../types/Camera';

type TemplateMultiSelectItemProps = {
  camera: Camera;
  content?: readonly Content[];
  disabled: boolean;
  onChange: (content: Content[]) => void;
};

/** What the text on the picture is made of. The row reads as the text does at this moment. */
export function TemplateMultiSelectItem({ camera, content = [], ...item }: TemplateMultiSelectItemProps) {
  // Every frame asks for the text, and the row is drawn when it has changed: once a second at most.
  const text = useSyncExternalStore(listenToPreview, () => getText(camera, content));
  return (
    <PageSectionMultiSelectItem
      {...item}
      name={KZ.N_('Template')}
      options={getTemplates()}
      selectedOptions={content}
      displayValue={text}
      placeholder={KZ._('Customize on-screen text display.')}
    />
  );
}

const getTemplates = () => [
  { key: Template.name, display: KZ._('Name') },
  { key: Template.date, display: KZ._('Date') },
  { key: Template.time, display: KZ._('Time') },
  { key: Template.timezone, display: KZ._('Time Zone') },
];

const listenToPreview = (onFrame: () => void) =>
  FrameStore.listenToSlot(PanelGroupTypes.cameraDetails, 0, onFrame);

function getText(camera: Camera, content: readonly Content[]): string {
  const time = FrameStore.getFrameTimeForSlot(PanelGroupTypes.cameraDetails, 0);
  const formatters = { ...generateFormatters(content), name: () => camera.name };
  const items = Object.values(Template).filter((item) => content.includes(item));
  return items
    .map((item) => formatters[item](camera, time))
    .join(' ')
    .trim();
}
