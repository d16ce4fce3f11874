import type { LinkState } from '@brinmoor/chain';
import { useEffect, useRef, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { classNames } from '../../libs/classNames';
import { useStores } from '../../libs/useStores';
import { thumbnailCache } from '../../libs/video/thumbnailCache';
import { may } from '../../stores/aggregators/may';
import CameraStore from '../../stores/CameraStore';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { repeat } from '../../utils/repeat';
import { HammerTapWrapper } from '../gestures/HammerTapWrapper';
import styles from './CameraThumbnail.module.css';
import { fetchThumbnail } from './fetchThumbnail';
import { ThumbnailPlaceholder } from './ThumbnailPlaceholder';
import { type ThumbnailSize, ThumbnailSizes, ThumbnailSizeToKZWEBMap } from './ThumbnailSizes';

/** Milliseconds after which a picture no longer passes for what the camera sees. It stays until a new one has come. */
const LIFETIME = 10 * 60_000;

type CameraThumbnailProps = {
  camera: Camera;
  /** Without it there is nothing at all, and nothing is asked for. */
  display?: boolean;
  size?: ThumbnailSize;
  /** Reports a tap, which also reaches whatever the thumbnail lies in. */
  onTap?: () => void;
  className?: string;
};

/** A small still picture of what a camera sees. */
export function CameraThumbnail({
  camera,
  display = true,
  size = ThumbnailSizes.Size48,
  onTap,
  className,
}: CameraThumbnailProps) {
  const hasVideo = useStores(() => CameraStore.hasVideo(camera));
  const canWatch = useStores(() => may('watch', camera)); // or its recorder would refuse the picture again and again
  if (!display) return null;
  const { thumbnail, dimensions } = ThumbnailSizeToKZWEBMap[size];
  const source = hasVideo && canWatch ? recorderCameraOf(camera) : undefined;
  const id = `${camera.key}-${size}`;
  return (
    <HammerTapWrapper onTap={onTap} preventDefault={false} stopPropagation={false}>
      <span className={classNames(styles.thumbnail, className)} style={dimensions}>
        {source ? (
          // By its key, so that the picture of one camera is never seen in the place of another.
          <Picture key={id} id={id} source={source} size={thumbnail} />
        ) : (
          <ThumbnailPlaceholder display hasVideo={hasVideo} />
        )}
      </span>
    </HammerTapWrapper>
  );
}

type PictureProps = {
  /** Under this the picture is kept. It never changes. */
  id: string;
  source: KZWEB2.Camera;
  size: string;
};

function Picture({ id, source, size }: PictureProps) {
  const place = useRef<HTMLSpanElement>(null);
  const [picture, setPicture] = useState(() => thumbnailCache.find(id));
  const [isOld, setOld] = useState(() => thumbnailCache.ageOf(id) >= LIFETIME);
  const isWanted = picture === undefined || isOld;

  useEffect(() => {
    if (isWanted) return;
    const timer = setTimeout(() => setOld(true), LIFETIME - thumbnailCache.ageOf(id));
    return () => clearTimeout(timer);
  }, [id, isWanted]);

  useEffect(() => {
    const ownPlace = place.current;
    if (!isWanted || !ownPlace) return;
    let asking: AbortController | undefined;
    let state: LinkState = 'asking';
    const ask = () => {
      asking?.abort();
      const own = new AbortController();
      asking = own;
      state = 'asking';
      // Each log-in gives the pictures other addresses.
      fetchThumbnail(source.getThumbnailUrl(size), ownPlace, own).then(
        (fetched) => {
          if (!fetched) return;
          thumbnailCache.keep(id, fetched);
          setPicture(fetched);
          setOld(false);
        },
        () => {
          if (asking !== own) return;
          state = 'failed'; // the placeholder, or the picture before, stays meanwhile
          repetition.follow();
        },
      );
    };
    const repetition = repeat(source.server, () => state, ask);
    ask();
    // In a dead spot, or during a pause, every try may have failed.
    window.addEventListener('online', ask);
    document.addEventListener('resume', ask);
    return () => {
      window.removeEventListener('online', ask);
      document.removeEventListener('resume', ask);
      repetition.stop();
      asking?.abort();
      asking = undefined;
    };
  }, [id, source, size, isWanted]);

  return (
    <span ref={place}>
      {picture ? (
        <img src={picture} alt="" decoding="sync" onError={() => setPicture(undefined)} />
      ) : (
        <ThumbnailPlaceholder display hasVideo />
      )}
    </span>
  );
}
