import type { View } from '../../api-v2/video/View';

/** Tells a view from all others, also those of its name, and stays the same when the views are listed again. */
export function viewKeyOf({ id, name, folder, items }: View): string {
  const owner = items[0]?.serverId ?? '';
  return id ? `${owner}/${id}` : `${owner}/${folder?.id ?? ''}/${name}`;
}
