import { Form } from '../../../common/Form';
import { AddressField } from './AddressField';
import { AddServerButton } from './AddServerButton';
import type { AddServerData } from './AddServerData';
import { AddServerFormUrlTestButton } from './AddServerFormUrlTestButton';
import { LoginFields } from './LoginFields';
import { type AddServerFormProps, useAddServerForm } from './useAddServerForm';

/**
 * The form for a new web service with glyphs on its buttons. It takes the log-in on trust. The pages show `ServerAddForm`
 * instead.
 */
export function AddServerForm(props: AddServerFormProps) {
  const { validators, describeParts } = useAddServerForm(props);
  return (
    <Form<AddServerData> id={props.id} header={KZ._('Information')} validators={validators}>
      {(data, errors, change) => {
        const { isFound, address, test, login, confirm } = describeParts(data, errors, change);
        return (
          <>
            <AddressField {...address} />
            <AddServerFormUrlTestButton {...test} />
            {isFound && <LoginFields {...login} />}
            {isFound && <AddServerButton {...confirm} />}
          </>
        );
      }}
    </Form>
  );
}
