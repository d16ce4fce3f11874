import type { PlayerHandle } from '@brinmoor/renderer';
import { type RefObject, useEffect } from 'react';
import CameraActions from '../../actions/CameraActions';
import { afterMoves } from '../../actions/ptzMoves';
import { appFlux } from '../../libs/appFlux';
import { PTZControlDirections } from '../../types/PtzTypes';

/** Milliseconds. The player still asks for one picture at a time. */
const INTERVAL = 100;

/** Lets the user see where a digital-PTZ view turns while its recording stands still. */
export function useStoppedView(player: RefObject<PlayerHandle | null>, cameraKey: string | undefined): void {
  useEffect(() => {
    if (cameraKey === undefined) return;
    const refresh = () => player.current?.refresh();
    let timer: number | undefined;
    const unsubscribe = appFlux.listenTo(CameraActions.ptzMove, ({ camera, direction }) => {
      if (camera.key !== cameraKey) return;
      clearInterval(timer);
      if (direction === PTZControlDirections.none) afterMoves(cameraKey, refresh);
      else timer = window.setInterval(refresh, INTERVAL);
    });
    afterMoves(cameraKey, refresh); // whoever chooses a preset, on a page of its own, is back before it is answered
    return () => {
      unsubscribe();
      clearInterval(timer);
    };
  }, [player, cameraKey]);
}
