import { uniqBy } from 'es-toolkit';
import type { MetadataItem } from '../../libs/search/Metadata';
import { type Camera, withoutView } from '../../types/Camera';
import { isCamera } from '../../types/SearchItem';

/**
 * What a searched digital-PTZ view gives way to where the recorder has nothing: the copies that the cloud has of its whole camera,
 * whichever place the user prefers. Any other camera has its copies as children, and no substitutes.
 */
export const getSubstitutes = (shown: Camera, item: MetadataItem | undefined): readonly Camera[] =>
  withoutView(shown) !== shown && item && isCamera(item.source)
    ? uniqBy(item.source.children, ({ key }) => key)
    : [];
