import type { Frame } from '@brinmoor/renderer';
import { useCallback, useState } from 'react';
import { getPanelPlaces, toStyle } from '../../../libs/video/panelPlaces';
import { liveSourcePanelContent } from '../../../panels/placeholders/panelContents';
import { StillFrame } from '../../../panels/StillFrame';
import { useGroupLayout } from '../../../panels/useGroupLayout';
import { getAwaitedCamera } from '../../../stores/aggregators/liveCameras';
import FrameStore from '../../../stores/FrameStore';
import PanelStore from '../../../stores/PanelStore';
import { type Camera, getListedKey } from '../../../types/Camera';
import styles from './pages.module.css';

/** Pixels. It is seen for a moment, and on the move. */
const MAX_SIZE = 200;

type PageStillProps = {
  groupId: string;
  /** The cameras of the page that comes. */
  next: readonly Camera[];
};

/** What the panels show at the moment in which this is first drawn. Their cameras must change right after it. */
export function PageStill({ groupId, next }: PageStillProps) {
  const layout = useGroupLayout(groupId);
  const [panels] = useState(() => {
    const present = PanelStore.getCamerasObject(groupId);
    const nextKeys = new Set(next.map(getListedKey)); // a digital-PTZ view stays with its camera
    const getContent = (slot: number) => {
      const shown = present[slot];
      if (!shown) return !getAwaitedCamera(slot) && liveSourcePanelContent();
      const isStaying = nextKeys.has(getListedKey(shown.camera));
      if (isStaying) return <StillFrame groupId={groupId} slot={slot} maxSize={MAX_SIZE} />;
      return <LastFrame frame={FrameStore.getFrameForSlot(groupId, slot)} />;
    };
    return getPanelPlaces(layout).map((place, slot) => (
      <div key={`${place.top} ${place.left}`} className={styles.panel} style={toStyle(place)}>
        {getContent(slot)}
      </div>
    ));
  });
  return panels;
}

/**
 * The picture of a panel that goes, until it is out of sight. A picture that is still on the page has to be copied when its
 * decoder is released, which takes longer than all else about that.
 */
function LastFrame({ frame }: { frame?: Frame }) {
  const take = useCallback(
    (box: HTMLElement | null) => {
      if (!box || !frame) return;
      frame.moveTo(box);
      const watch = new IntersectionObserver(([seen]) => {
        if (!seen?.isIntersecting) box.replaceChildren();
      });
      watch.observe(box);
      return () => watch.disconnect();
    },
    [frame],
  );
  return <div ref={take} className={styles.lastFrame} />;
}
