/*
 * Plays the live video of a site's cameras, with one button that stops and starts all panels
 * together. The candidates of each camera are worked out here and go through `Grid` to the
 * players, while the speed reaches them through the `PlayerGroup` around it.
 */
import { useMemo, useState } from 'react';
import { PlayerGroup } from '../index';
import type { Site } from './findCameras';
import { Grid } from './Grid';
import styles from './Page.module.css';
import type { Options } from './readOptions';
import { LIVE_KINDS, liveSource, offeredKinds } from './sources';

type LiveVideoProps = { options: Options; site: Site };

export function LiveVideo({ options: { panels, kind }, site: { cameras } }: LiveVideoProps) {
  const [isPlaying, setPlaying] = useState(true);
  // Kept between renders, so that Stop and Play don't hand the players new source objects. A
  // wanted kind narrows each list to that one.
  const lists = useMemo(
    () =>
      cameras.map((camera) =>
        offeredKinds(kind ? [kind] : LIVE_KINDS, camera.formats).map((offered) =>
          liveSource(offered, camera),
        ),
      ),
    [cameras, kind],
  );

  return (
    <>
      <PlayerGroup speed={isPlaying ? 1 : 0}>
        <Grid panels={panels} cameras={cameras} lists={lists} />
      </PlayerGroup>
      <footer className={styles.controls}>
        <button type="button" onClick={() => setPlaying(!isPlaying)}>
          {isPlaying ? 'Stop' : 'Play'}
        </button>
      </footer>
    </>
  );
}
