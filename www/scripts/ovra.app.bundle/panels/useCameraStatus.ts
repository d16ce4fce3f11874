import { useEffect, useEffectEvent, useState } from 'react';
import type * as KZWEB2 from '../../api-v2';
import StatusActions from '../actions/StatusActions';
import { type Camera, recorderCameraOf } from '../types/Camera';
import { getCameraKey } from '../types/StoreUtils';

type Sources = ReadonlyMap<string, KZWEB2.Camera>;

/**
 * Has the recorders tell what these cameras report, for as long as the component shows them. `CameraStore.getStatus`
 * has the news. A camera that stays in the list keeps its subscription, whatever comes and goes beside it.
 */
export function useCameraStatus(cameras: readonly Camera[]): void {
  const [subscriptions] = useState(createSubscriptions);
  const sources = getSources(cameras);
  const follow = useEffectEvent(() => subscriptions.replace(sources));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each list of the same cameras is as good as the last one.
  useEffect(() => follow(), [[...sources.keys()].join()]);
  useEffect(() => () => subscriptions.replace(new Map()), [subscriptions]);
}

/** By key. A digital-PTZ view has the status of its camera, since recorders report none for a view. */
const getSources = (cameras: readonly Camera[]): Sources =>
  new Map(
    cameras.flatMap((camera) => {
      const source = recorderCameraOf(camera)?.sourceCamera;
      return source ? [[getCameraKey(source), source]] : [];
    }),
  );

/** What one component has subscribed, so that it gives back just that. */
function createSubscriptions() {
  let subscribed: Sources = new Map();
  return {
    replace(wanted: Sources) {
      const before = subscribed;
      subscribed = new Map([...wanted].map(([key, source]) => [key, before.get(key) ?? source]));
      for (const [key, source] of before) if (!wanted.has(key)) StatusActions.unsubscribeCamera.defer(source);
      for (const [key, source] of wanted) if (!before.has(key)) StatusActions.subscribeCamera.defer(source);
    },
  };
}
