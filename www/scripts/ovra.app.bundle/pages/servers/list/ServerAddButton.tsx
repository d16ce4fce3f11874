import ApplicationActions from '../../../actions/ApplicationActions';
import { FloatingActionButton } from '../../../common/buttons/FloatingActionButton';
import { Icons } from '../../../common/icons/Icons';
import { PageTypes } from '../../../libs/PageTypes';

/** Leads to the form that adds a web service. */
export const ServerAddButton = ({ className }: { className?: string }) => (
  <FloatingActionButton
    icon={Icons.add}
    label={KZ._('Add Server')}
    className={className}
    onTap={() => ApplicationActions.changePage(PageTypes.serverAdd)}
  />
);
