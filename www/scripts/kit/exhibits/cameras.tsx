/*
 * Shows the rows of cameras and layouts, and the thumbnail in each of its sizes. The cameras are
 * made once, when the module is loaded, and each brings out one trait: steering, missing video, a
 * format, further streams or a second source. `Show` only hands them to the widgets, with the
 * flags that belong to the row and not to the camera, such as `selected` and `disabled`.
 */
import * as KZWEB2 from '../../api-v2';
import { CameraThumbnail } from '../../ovra.app.bundle/common/thumbnail/CameraThumbnail';
import { ThumbnailSizes } from '../../ovra.app.bundle/common/thumbnail/ThumbnailSizes';
import { CamerasListErrorItem } from '../../ovra.app.bundle/lists/cameras/CamerasList';
import { CamerasListItem } from '../../ovra.app.bundle/lists/cameras/CamerasListItem';
import { LayoutListItem } from '../../ovra.app.bundle/lists/layouts/LayoutListItem';
import { ArchiveCamera } from '../../ovra.app.bundle/types/ArchiveCamera';
import { Camera, recorderCameraOf } from '../../ovra.app.bundle/types/Camera';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import { createCamera } from '../sampleSite';

const ignore = () => {};

const dock = createCamera({ name: 'Loading Dock' });
const source = recorderCameraOf(dock);
/**
 * The copy is made from the recorder's own camera, so the two stand for one camera in two places.
 * Without a `source` there is no copy either, and the next line passes an empty list.
 */
const copy = source && ArchiveCamera.fromCamera(source, { id: 1 });
const dockInCloud = new Camera(source, copy ? [new Camera(copy)] : []);
/**
 * The second argument lists the cameras that belong to this one; here it supplies the further
 * streams that the sample is named for.
 */
const overview = createCamera({ name: 'Warehouse Overview' }, [createCamera({ name: 'Aisle 3 Close-up' })]);
const yard = createCamera({ name: 'Container Yard', ptz: true });
const stair = createCamera({ name: 'Roof Stair', video: false });
const gate = createCamera({ name: 'Main Gate', formats: ['h264'] });

/**
 * The number before the slots is their count: 1, 6 and 2. The slots fill the grid without
 * overlapping: in "1+5" one slot of 2 by 2 covers four cells and five single ones cover the rest,
 * nine in all for 3 by 3.
 */
const layouts = [
  new KZWEB2.Layout('1x1', 1, 1, 1, [new KZWEB2.LayoutSlot(0, 0, 1, 1)]),
  new KZWEB2.Layout('1+5', 3, 3, 6, [
    new KZWEB2.LayoutSlot(0, 0, 2, 2),
    new KZWEB2.LayoutSlot(0, 2, 1, 1),
    new KZWEB2.LayoutSlot(1, 2, 1, 1),
    new KZWEB2.LayoutSlot(2, 0, 1, 1),
    new KZWEB2.LayoutSlot(2, 1, 1, 1),
    new KZWEB2.LayoutSlot(2, 2, 1, 1),
  ]),
  new KZWEB2.Layout('ScrollView Layout', 1, 2, 2, [
    new KZWEB2.LayoutSlot(0, 0, 1, 1),
    new KZWEB2.LayoutSlot(1, 0, 1, 1),
  ]),
];

/**
 * Of the layouts, `index === 1` selects "1+5", so a new layout put before it would move the
 * selection. Sizes and layout names serve as keys and therefore have to differ from each other.
 */
const Show = () => (
  <>
    <Samples title="Row of a camera">
      <Sample name="Plain">
        <CamerasListItem camera={dock} onTap={ignore} />
      </Sample>
      <Sample name="Selected, with further streams">
        <CamerasListItem camera={overview} selected onTap={ignore} />
      </Sample>
      <Sample name="Can be steered">
        <CamerasListItem camera={yard} onTap={ignore} />
      </Sample>
      <Sample name="Disabled, without video">
        <CamerasListItem camera={stair} disabled onTap={ignore} />
      </Sample>
      <Sample name="In a format that can't be played">
        <CamerasListItem camera={gate} onTap={ignore} />
      </Sample>
      <Sample name="From a recorder and a cloud">
        <CamerasListItem camera={dockInCloud} showSourceIndicators onTap={ignore} />
      </Sample>
      <Sample name="None">
        <CamerasListErrorItem total={0} />
      </Sample>
      <AwkwardSamples>
        {(name) => <CamerasListItem camera={createCamera({ name })} showSourceIndicators onTap={ignore} />}
      </AwkwardSamples>
    </Samples>
    <Samples title="Thumbnail">
      {Object.values(ThumbnailSizes).map((size) => (
        <Sample key={size} name={`${size} pixels`}>
          <CameraThumbnail camera={yard} size={size} />
        </Sample>
      ))}
    </Samples>
    <Samples title="Row of a layout">
      {layouts.map((layout, index) => (
        <Sample key={layout.name} name={layout.name}>
          <LayoutListItem layout={layout} selected={index === 1} onTap={ignore} />
        </Sample>
      ))}
    </Samples>
  </>
);

export default { title: 'Cameras, layouts', Show } satisfies Exhibit;
