import { BackButton } from '../../header/BackButton';
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type PushNotifyRulesToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const PushNotifyRulesToolbar = ({ id, ...others }: PushNotifyRulesToolbarProps) => (
  <Toolbar
    title={KZ._('Analytic Rules')}
    left={[<BackButton key="back" />]}
    right={[<ListHeaderSortButton key="sort" id={id} />]}
    {...others}
  />
);
