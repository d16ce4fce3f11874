import { flushSync } from 'react-dom';
import { Form } from '../../../common/Form';
import { AddressField } from './AddressField';
import type { AddServerData } from './AddServerData';
import { blankError, lowerScheme } from './addresses';
import { DemoOffer } from './DemoOffer';
import { LoginFields } from './LoginFields';
import { ServerAddFormUrlTestButton } from './ServerAddFormUrlTestButton';
import { ServerValidateAddButton } from './ServerValidateAddButton';
import { type AddServerFormProps, useAddServerForm } from './useAddServerForm';

/** Leads to a new web service in two steps, each with one button: its address, then the log-in to what is there. */
export function ServerAddForm(props: AddServerFormProps) {
  const { validators, describeParts, handleloginClicked } = useAddServerForm(props, blankError);

  return (
    <Form<AddServerData> id={props.id} header="" validators={validators}>
      {(data, errors, change) => {
        const { isFound, address, test, login, confirm } = describeParts(data, errors, change);
        const testAtOnce = (url: string) => {
          flushSync(() => change(url, 'url')); // the button tests the address that it was drawn with
          test.ref.current?.click();
        };
        return (
          <>
            <AddressField {...address} onChange={(url) => change(lowerScheme(url), 'url')} />
            {isFound ? (
              <>
                <LoginFields {...login} />
                <ServerValidateAddButton
                  {...confirm}
                  handleloginClicked={handleloginClicked}
                  onChange={change}
                />
              </>
            ) : (
              <>
                <ServerAddFormUrlTestButton {...test} />
                {import.meta.env.DEV && !test.searching && <DemoOffer onAccept={testAtOnce} />}
              </>
            )}
          </>
        );
      }}
    </Form>
  );
}
