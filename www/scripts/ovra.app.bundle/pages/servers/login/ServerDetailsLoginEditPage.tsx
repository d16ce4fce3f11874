import { Page } from '../../../common/components/page/Page';
import { PageTypes } from '../../../libs/PageTypes';
import { useTarget } from '../useTarget';
import { LoginCredentialEdit } from './LoginCredentialEdit';
import { LoginEditToolbar } from './LoginEditToolbar';

/** Changes how to log in to a recorder, or to a web service itself. */
export function ServerDetailsLoginEditPage() {
  const target = useTarget(PageTypes.serverDetailsLoginEdit);
  return (
    <Page pageName="server-details-login-edit-page" header={<LoginEditToolbar server={target?.server} />}>
      {target && <LoginCredentialEdit server={target.server} />}
    </Page>
  );
}
