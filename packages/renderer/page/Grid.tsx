import type { CSSProperties } from 'react';
import type { Source } from '../index';
import type { ListedCamera } from './findCameras';
import styles from './Grid.module.css';
import { Panel } from './Panel';

type GridProps = {
  panels: number;
  cameras: readonly ListedCamera[];
  /** The candidates of each camera; none while a search is being opened. */
  lists: readonly (readonly Source[])[] | undefined;
};

/** With more panels than cameras, the cameras repeat. */
export function Grid({ panels, cameras, lists }: GridProps) {
  const slots = Array.from({ length: panels }, (_, slot) => slot);
  const columns = { '--wide': Math.ceil(Math.sqrt(panels)), '--narrow': Math.ceil(Math.sqrt(panels) / 2) };
  return (
    <main className={styles.grid} style={columns as CSSProperties}>
      {slots.map((slot) => (
        <Panel
          key={slot}
          name={cameras[slot % cameras.length]?.name}
          sources={lists?.[slot % cameras.length]}
        />
      ))}
    </main>
  );
}
