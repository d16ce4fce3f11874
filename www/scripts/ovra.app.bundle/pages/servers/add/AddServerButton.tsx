/*
 * Offers a floating button that begins an attempt for the entered address and hands it, with the
 * form's data, to the function that adds the service and leaves the form.
 */
import type { Ref } from 'react';
import { FloatingActionButton } from '../../../common/buttons/FloatingActionButton';
import { Icons } from '../../../common/icons/Icons';
import type { AddServerData } from './AddServerData';
import { addAndLeaveForm } from './leaveForm';
import { useAddressAttempt } from './useAddressAttempt';

type AddServerButtonProps = {
  serviceOptions: AddServerData;
  disabled: boolean;
  ref?: Ref<HTMLButtonElement>;
};

/** Adds the web service without trying its log-in first. */
export function AddServerButton({ serviceOptions, ...button }: AddServerButtonProps) {
  const adding = useAddressAttempt(serviceOptions.url);
  // The attempt begins at the tap, not while drawing, so drawing again starts nothing.
  const add = () => addAndLeaveForm(serviceOptions, adding.begin());
  return <FloatingActionButton {...button} icon={Icons.checkmark} label={KZ._('Add Server')} onTap={add} />;
}
