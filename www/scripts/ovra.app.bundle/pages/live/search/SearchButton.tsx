import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';
import { useStores } from '../../../libs/useStores';
import { getLiveContent, searchLive } from './searchFromLive';

/** Searches what the live page shows. */
export function SearchButton({ onTap, ...others }: OwnedItemProps) {
  const isEmpty = useStores(() => {
    const { panels, audio } = getLiveContent();
    return panels.length === 0 && !audio;
  });
  const search = () => {
    onTap?.();
    searchLive();
  };
  return (
    <ToolbarItem {...others} icon={Icons.search} title={KZ._('Search')} disabled={isEmpty} onTap={search} />
  );
}
