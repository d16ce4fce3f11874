import { type KeyboardEvent, useRef } from 'react';
import type * as KZWEB2 from '../../../../api-v2';
import type { Validators } from '../../../common/Form';
import { useFormRecord } from '../../../common/useFormRecord';
import ServiceStore from '../../../stores/ServiceStore';
import type { FormErrors, FormType } from '../../../types/FormTypes';
import {
  type AddServerChange,
  type AddServerData,
  canAdd,
  EMPTY_FORM,
  hasCredentials,
  hasServers,
  UNTESTED,
} from './AddServerData';
import { addressError } from './addresses';
import { canTest, getAddressStatus } from './addressStatus';
import { goOnWithEnter } from './goOnWithEnter';

export type AddServerFormProps = {
  id: FormType;
  initialData?: Partial<AddServerData>;
  /** Those whose addresses are taken; all of the user's unless others are given. */
  services?: readonly KZWEB2.Service[];
};

/**
 * Keeps the record of a form that adds a web service, and gives its validators and the inputs of its parts.
 *
 * @param findFault what else may be wrong with an address, asked first
 */
export function useAddServerForm(
  { id, initialData, services }: AddServerFormProps,
  findFault?: (url: string) => string | undefined,
) {
  const initial = { ...EMPTY_FORM, ...initialData };
  useFormRecord(id, initial);
  const testButton = useRef<HTMLButtonElement>(null);
  const confirmButton = useRef<HTMLButtonElement>(null);
  // Not state: the validators run several times between two drawings.
  const previousUrl = useRef(initial.url.trim());
  const isLoginClicked = useRef(false);

  const validators: Validators<AddServerData> = {
    resetFormValidation(data) {
      const url = data.url?.trim() ?? '';
      if (url !== previousUrl.current) {
        Object.assign(data, UNTESTED);
        isLoginClicked.current = false; // a check that is still running counts no longer
      }
      previousUrl.current = url;
      const hasFailed = data.serverResponse && hasServers({ ...EMPTY_FORM, ...data });
      const canTryAgain = !isLoginClicked.current && (hasCredentials(data) || data.passthrough);
      if (hasFailed && canTryAgain) data.serverResponse = '';
      return undefined;
    },
    url: ({ url = '' }) =>
      url.trim() === initial.url.trim()
        ? undefined
        : (findFault?.(url) ?? addressError(url, services ?? ServiceStore.getServices())),
    serverResponse: ({ serverResponse }) => serverResponse || undefined,
  };

  function describeParts(fields: Partial<AddServerData>, errors: FormErrors, onChange: AddServerChange) {
    const data = { ...EMPTY_FORM, ...fields };
    const { url } = data;
    const entered = { ...data, username: data.username.trim() }; // a blank may have been pasted with it
    const status = getAddressStatus(data, errors);
    const searching = status.state === 'searching';
    const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) =>
      goOnWithEnter(event, data, { test: testButton.current, confirm: confirmButton.current });
    return {
      isFound: data.authType !== '',
      address: { url, status, onKeyDown, onChange: (typed: string) => onChange(typed, 'url') },
      test: { ref: testButton, url, searching, disabled: !canTest(data, status), onChange },
      login: { data, hasFailed: status.state === 'loginFailed', onChange, onKeyDown },
      confirm: { ref: confirmButton, serviceOptions: entered, disabled: !canAdd(entered) },
    };
  }

  const handleloginClicked = (isClicked: boolean) => {
    isLoginClicked.current = isClicked;
  };
  return { validators, describeParts, handleloginClicked };
}
