import { useEffect, useEffectEvent, useState } from 'react';
import * as KZWEB2 from '../../../api-v2';
import type { AnalyticRuleEvent } from '../../actions/AnalyticActions';
import { useStores } from '../../libs/useStores';
import { isInReach } from '../../stores/aggregators/Server';
import ClockStore from '../../stores/ClockStore';
import SettingsStore from '../../stores/SettingsStore';
import { getServerKey } from '../../types/StoreUtils';
import { type EventPicture, loadEventPicture } from './loadEventPicture';

/** Milliseconds for which a recorder may still be busy with the video of an event. */
const MAX_IMAGE_PROCESSING_TIME = 120_000;

export type EventTimes = Pick<AnalyticRuleEvent, 'time' | 'arrivedAt'>;

/**
 * The picture that a camera has recorded at the time of an event. Another event needs a component of its own.
 *
 * @param onLoaded is called after each picture that arrives
 */
export function useEventPicture(
  source: KZWEB2.Camera,
  { time, arrivedAt }: EventTimes,
  onLoaded: () => void,
) {
  const [picture, setPicture] = useState<EventPicture>({ state: 'loading' });
  const [attempt, setAttempt] = useState(1);
  const [deadline] = useState(() => {
    const age = ClockStore.getNow(getServerKey(source.server)).getTime() - time.getTime();
    const heardAt = arrivedAt?.getTime() ?? Date.now() - age;
    // The recorder's clock may be ahead of what is known of it: nobody waits longer than that from now on.
    return Math.min(heardAt, Date.now()) + MAX_IMAGE_PROCESSING_TIME;
  });
  const [isProcessing, setIsProcessing] = useState(() => Date.now() < deadline);

  useEffect(() => {
    const timer = setTimeout(() => setIsProcessing(false), deadline - Date.now());
    return () => clearTimeout(timer);
  }, [deadline]);

  const getUrl = useEffectEvent(() => {
    const { width, height } = source.resolution ?? {};
    const { transcodedJpeg } = KZWEB2.cameraFormats;
    return source.getSearchSnapshot(time, transcodedJpeg, width, height, SettingsStore.getImageQuality());
  });
  const show = useEffectEvent((loaded: EventPicture) => {
    setPicture(loaded);
    if (loaded.state === 'ready') onLoaded();
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks anew.
  useEffect(() => {
    const request = new AbortController();
    let release = () => {};
    loadEventPicture(getUrl, deadline, request.signal).then(
      (loaded) => {
        if (loaded.state === 'ready') release = () => loaded.frame.close();
        if (request.signal.aborted) release();
        else show(loaded);
      },
      () => {}, // it was given up
    );
    return () => {
      request.abort();
      release();
    };
  }, [attempt, deadline]);

  const refresh = () => {
    setPicture({ state: 'loading' });
    setAttempt(attempt + 1);
  };

  // What was asked for in a dead spot has failed, or hangs until it does.
  const canAsk = useStores(() => isInReach(source.server));
  const [couldAsk, setCouldAsk] = useState(canAsk);
  if (canAsk !== couldAsk) {
    setCouldAsk(canAsk);
    if (canAsk && (picture.state === 'failed' || picture.state === 'loading')) refresh();
  }
  return { picture, isProcessing, refresh };
}
