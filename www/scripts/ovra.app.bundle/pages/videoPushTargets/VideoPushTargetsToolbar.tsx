import { BackButton } from '../../header/BackButton';
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { Toolbar } from '../../header/Toolbar';

/** @param id the list that it sorts */
export const VideoPushTargetsToolbar = ({ id }: { id: string }) => (
  <Toolbar
    title={KZ._('VideoPush Send')}
    left={[<BackButton key="back" />]}
    right={[<ListHeaderSortButton key="video-push-targets-sort" id={id} />]}
  />
);
