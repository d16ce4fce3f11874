import type { Frame } from '@brinmoor/renderer';
import { useCallback, useState } from 'react';
import { getPanelKeys, getPanelPlaces, toStyle } from '../../../libs/video/panelPlaces';
import { StillFrame } from '../../../panels/StillFrame';
import { useGroupLayout } from '../../../panels/useGroupLayout';
import FrameStore from '../../../stores/FrameStore';
import PanelStore from '../../../stores/PanelStore';
import type { Camera } from '../../../types/Camera';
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
  const present = useGroupLayout(groupId);
  const [layout] = useState(present); // what comes after an event may have another one
  const [staying] = useState(() => {
    const panels = PanelStore.getCamerasObject(groupId);
    const nextKeys = new Set(getPanelKeys(next));
    return getPanelKeys(layout.slots.map((_, slot) => panels[slot]?.camera)).map((key) => nextKeys.has(key));
  });
  return getPanelPlaces(layout).map((place, slot) => (
    <div key={`${place.top} ${place.left}`} className={styles.panel} style={toStyle(place)}>
      {staying[slot] ? (
        <StillFrame groupId={groupId} slot={slot} maxSize={MAX_SIZE} />
      ) : (
        <LastFrame frame={FrameStore.getFrameForSlot(groupId, slot)} />
      )}
    </div>
  ));
}

/**
 * The picture of a panel that goes, until it is out of sight. A picture that is still on the page has to be copied when its
 * decoder is released, which takes longer than all else about that.
 */
function LastFrame({ frame: current }: { frame?: Frame }) {
  const [frame] = useState(current);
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
