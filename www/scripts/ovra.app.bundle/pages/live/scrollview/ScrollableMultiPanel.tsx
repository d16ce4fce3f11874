import { createContext, use, useRef } from 'react';
import { useStores } from '../../../libs/useStores';
import { getOverlays } from '../../../overlays/getOverlays';
import type { PanelHandler } from '../../../panels/Panel';
import { ScrollablePanel } from '../../../panels/ScrollablePanel';
import PanelStore from '../../../stores/PanelStore';
import type { Camera } from '../../../types/Camera';
import { findPanel } from './allCameras';
import styles from './ScrollView.module.css';
import { usePagePlace } from './usePagePlace';

/** A camera of the scroll view, and the number of its panel. */
export type PanelRecord = { camera: Camera; index: number };

/** What all rows follow. It reaches them past the list, which draws a row only for news of its own. */
type ScrollViewState = {
  /** The panel group. */
  id: string;
  expandedPanel?: number;
  /** The keys of the cameras that are near the screen and at rest. The others open no stream. */
  visibleItems: ReadonlySet<string>;
  onPanelTap?: PanelHandler;
  onTapHold?: PanelHandler;
};

export const ScrollViewContext = createContext<ScrollViewState>({ id: '', visibleItems: new Set() });

/** A row of the scroll view, with its panels side by side. */
export function ScrollableMultiPanel({ items }: { items: readonly PanelRecord[] }) {
  const { id, expandedPanel, visibleItems, onPanelTap, onTapHold } = use(ScrollViewContext);
  const panels = useStores(() =>
    items.map(({ camera, index }) => findPanel(PanelStore.getCameras(id), camera, index)),
  );
  const row = useRef<HTMLDivElement>(null);
  const isGrown = items.some(({ index }) => index === expandedPanel);
  const { page, isSteady } = usePagePlace(row, isGrown);

  return (
    <div ref={row} className={styles.row} data-steady={isSteady || undefined}>
      {items.map(({ camera, index }, place) => {
        const isExpanded = index === expandedPanel;
        return (
          <ScrollablePanel
            key={camera.key}
            id={id}
            index={index}
            camera={panels[place]?.camera ?? camera}
            roi={panels[place]?.roi}
            expandedPanel={expandedPanel}
            page={isExpanded ? page : undefined}
            leftPlacement={(100 * place) / items.length}
            width={100 / items.length}
            isPassing={!isExpanded && !visibleItems.has(camera.key)}
            overlays={getOverlays(isExpanded)}
            onPanelTap={onPanelTap}
            onTapHold={onTapHold}
          />
        );
      })}
    </div>
  );
}
