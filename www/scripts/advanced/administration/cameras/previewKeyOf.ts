import type { Camera } from '../../../api-v2/video/Camera';

/** The panel that shows a camera on the page of its settings, beside those of the layout. */
export const previewKeyOf = ({ server, id }: Camera): string => `${server.id}-${id}-100`;
