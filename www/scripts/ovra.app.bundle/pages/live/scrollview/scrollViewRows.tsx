import { chunk } from 'es-toolkit';
import type { ListEntry } from '../../../common/list/ListEntry';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import type { Camera } from '../../../types/Camera';
import { type PanelRecord, ScrollableMultiPanel } from './ScrollableMultiPanel';

export type ScrollViewRow = ListEntry<{ source: readonly PanelRecord[] }>;

/** Pictures are as wide as the screen of a phone. On a tablet that would leave room for hardly more than one. */
const getPanelsPerRow = () => (DeviceUtils.hasTabletDimensions() ? 2 : 1);

/** The last row may be shorter. */
export const toRows = (cameras: readonly Camera[]): readonly ScrollViewRow[] =>
  chunk(
    cameras.map((camera, index) => ({ camera, index })),
    getPanelsPerRow(),
  ).map((source) => ({ key: source.map(({ camera }) => camera.key).join(''), source, content: drawRow }));

const drawRow: ScrollViewRow['content'] = ({ source }) => <ScrollableMultiPanel items={source} />;
