/*
 * Shows what the app draws over the video of a panel or in place of it: borders, on-screen text,
 * the box for choosing and the contents for panels without a picture. The list texts says how each
 * on-screen text differs from a plain one, and samples completes it with a camera and full
 * settings. The index in samples is also the slot in the group: useFrames fills the slots and
 * sends frames to them, and each OSD names its slot by the same index. The contents without a
 * picture come from plain functions and need no slot.
 */
import { PlaybackState } from '@brinmoor/renderer';
import { type ReactNode, useEffect, useState } from 'react';
import FrameActions from '../../ovra.app.bundle/actions/FrameActions';
import PanelActions from '../../ovra.app.bundle/actions/PanelActions';
import { RequestStatusTypes } from '../../ovra.app.bundle/libs/RequestStatusTypes';
import { ScrollViewLayoutType } from '../../ovra.app.bundle/libs/video/LayoutTypes';
import {
  Content,
  FontColor,
  type OsdFont,
  type OsdSettings,
  Position,
} from '../../ovra.app.bundle/libs/video/OSD';
import { FrameBorder } from '../../ovra.app.bundle/overlays/FrameBorder';
import { FrameBorderColors } from '../../ovra.app.bundle/overlays/FrameBorderColors';
import { OSD } from '../../ovra.app.bundle/overlays/OSD';
import { PanelSelection } from '../../ovra.app.bundle/overlays/PanelSelection';
import {
  expectedPanelContent,
  liveSourcePanelContent,
  liveStreamPanelContent,
  searchSourcePanelContent,
} from '../../ovra.app.bundle/panels/placeholders/panelContents';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import { createCamera } from '../sampleSite';
import styles from './panels.module.css';

const PanelSample = ({ name, children }: { name: string; children: ReactNode }) => (
  <Sample name={name} on="video">
    <div className={styles.panel}>{children}</div>
  </Sample>
);

/**
 * The keys serve as sample names and as React keys, and the samples appear in the order written
 * here.
 */
const frames = {
  Motion: FrameBorderColors.motion,
  'Video loss': FrameBorderColors.loss,
  'A recorded alarm': FrameBorderColors.alarm,
  'Recorded all the time': FrameBorderColors.freeRun,
  'Event monitoring, around the group': FrameBorderColors.eventMonitor,
};

/**
 * Layout, cameras, frames and OSD all have to name this one group; an OSD with another id would be
 * cut off from the frames sent below.
 */
const GROUP = 'kit';

/**
 * The base of each font: a text gives only what differs, so { size: 40 } still means Arial in
 * white with normal weight.
 */
const plainFont: OsdFont = {
  name: 'Arial',
  size: 9,
  color: FontColor.white,
  style: 'normal',
  weight: 'normal',
  family: 'swiss',
};

/**
 * The font is taken out of the settings and added again as a partial one, because it is merged
 * field by field, while any other setting replaces its default whole.
 */
type Text = { state: string; camera?: string; font?: Partial<OsdFont> } & Partial<Omit<OsdSettings, 'font'>>;

/**
 * The state is both the name of the sample and its key, so it has to be unique. Writing
 * lastUpdated: undefined is not the same as leaving it out: the spread in samples copies the key
 * and so overrides the default date. The first entry has a second use, since Choice shows it under
 * its box.
 */
const texts: readonly Text[] = [
  { state: 'As most cameras have it' },
  { state: 'Before the recorder has told the font', lastUpdated: undefined },
  {
    state: 'Below, to the right',
    position: Position.bottomRight,
    font: { weight: 'bold', color: FontColor.yellow },
  },
  { state: 'With the time zone', content: Object.values(Content), position: Position.topCenter },
  { state: 'Larger than the panel allows', font: { size: 40 } },
  ...Object.entries(awkwardTexts).map(([name, camera]) => ({ state: `Name: ${name}`, camera })),
];

/**
 * The order of the spreads matters: settings come after the defaults and win over them, and the
 * font is merged last. For "Below, to the right" this gives Arial 9, bold and yellow, at the lower
 * right with the default content. The camera name falls back to Loading Dock only when it is
 * undefined. All of this is built once, when the module loads, so the effect and the OSD elements
 * use the very same camera objects.
 */
const samples = texts.map(({ state, camera = 'Loading Dock', font, ...settings }) => ({
  state,
  camera: createCamera({ name: camera }),
  osd: {
    position: Position.topLeft,
    content: [Content.name, Content.date, Content.time],
    lastUpdated: new Date(),
    ...settings,
    font: { ...plainFont, ...font },
  },
}));

/**
 * A frame without a picture: it has no size and its methods do nothing. What changes from one
 * frame to the next is the time sent along with it.
 */
const noFrame = { width: 0, height: 0, drawOn() {}, moveTo() {} };

/** The text takes its time from the frames of its panel: here there is one a second. */
function useFrames(): void {
  // Layout and cameras are set before the first frame, so that the slots named by the frames are
  // filled by then. Since samples never changes, doing this on mount is enough.
  useEffect(() => {
    PanelActions.setLayout({ id: GROUP, layout: ScrollViewLayoutType });
    PanelActions.setCameras({ id: GROUP, cameras: samples.map(({ camera }, slot) => ({ camera, slot })) });
    const show = () => {
      for (const [slot, { camera }] of samples.entries()) {
        FrameActions.setFrame({ id: GROUP, slot, item: camera, frame: noFrame, time: new Date() });
      }
    };
    // The interval first fires after a full second; this call spares the texts that wait.
    show();
    const timer = setInterval(show, 1000);
    // Without this the timer would go on after the exhibit is left, and each return would add
    // another. Only the frames stop: the layout and the cameras remain in the group.
    return () => clearInterval(timer);
  }, []);
}

/** The text at the upper edge gives way to the box. */
function Choice({ label }: { label: string }) {
  // Each box keeps its own selection, so several can be selected at once, although all of them lie
  // over the text of the same slot 0.
  const [isSelected, setSelected] = useState(false);
  return (
    <>
      <PanelSelection
        name="Loading Dock"
        label={label}
        selected={isSelected}
        onTap={() => setSelected(!isSelected)}
      />
      {samples[0] && <OSD id={GROUP} slot={0} {...samples[0]} />}
    </>
  );
}

/**
 * Both cameras have the same name, so their samples differ by state alone. This one also serves
 * the searches, where the same camera is passed with three different statuses.
 */
const camera = createCamera({ name: 'Roof Stair', video: false });
const disabledCamera = createCamera({ name: 'Roof Stair', disabled: true });
const { pending, noResults, failed } = RequestStatusTypes;

function Show() {
  // Called once for the whole exhibit: a single timer feeds the slots of all the texts, including
  // the one that Choice shows.
  useFrames();
  // The last group is derived from PlaybackState, so a state added there gets a sample by itself;
  // ok is left out, as the group is for video that doesn't play.
  return (
    <>
      <Samples title="Frames">
        {Object.entries(frames).map(([name, color]) => (
          <PanelSample key={name} name={name}>
            <FrameBorder color={color} />
          </PanelSample>
        ))}
      </Samples>
      <Samples title="On-screen text">
        {samples.map(({ state, ...text }, slot) => (
          <PanelSample key={state} name={state}>
            <OSD id={GROUP} slot={slot} {...text} />
          </PanelSample>
        ))}
      </Samples>
      <Samples title="To be chosen for a search">
        {Object.entries({ 'Recorder 1': 'Recorder 1', ...awkwardTexts }).map(([name, label]) => (
          <PanelSample key={name} name={name}>
            <Choice label={label} />
          </PanelSample>
        ))}
      </Samples>
      <Samples title="In place of live video">
        <PanelSample name="No camera">{liveSourcePanelContent()}</PanelSample>
        <PanelSample name="No camera in the scroll view">
          {liveSourcePanelContent(undefined, true)}
        </PanelSample>
        <PanelSample name="A camera that is on its way">{expectedPanelContent()}</PanelSample>
        <PanelSample name="A camera that is switched off">
          {liveSourcePanelContent(disabledCamera)}
        </PanelSample>
        <PanelSample name="A camera without a picture">{liveSourcePanelContent(camera)}</PanelSample>
      </Samples>
      <Samples title="In place of recorded video">
        <PanelSample name="Searching">{searchSourcePanelContent(camera, pending)}</PanelSample>
        <PanelSample name="Nothing found">{searchSourcePanelContent(camera, noResults)}</PanelSample>
        <PanelSample name="The search has failed">{searchSourcePanelContent(camera, failed)}</PanelSample>
        <PanelSample name="Only sound was searched">
          {searchSourcePanelContent(undefined, noResults)}
        </PanelSample>
      </Samples>
      <Samples title="Over video that doesn't play">
        {Object.values(PlaybackState)
          .filter((state) => state !== PlaybackState.ok)
          .map((state) => (
            <PanelSample key={state} name={state}>
              {liveStreamPanelContent(state)}
            </PanelSample>
          ))}
      </Samples>
    </>
  );
}

export default { title: 'Panels', Show } satisfies Exhibit;
