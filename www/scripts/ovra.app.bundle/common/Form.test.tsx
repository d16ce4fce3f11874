/*
 * Edits one field of a Form and checks what UiStateStore holds afterwards. NameForm creates the
 * record under the id and draws the field; each edit goes through the validators, then onChange,
 * and is stored as data and errors together.
 */
import { StrictMode } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import UiStateActions from '../actions/UiStateActions';
import { runLater } from '../libs/flux/runLater';
import UiStateStore from '../stores/UiStateStore';
import { FormTypes } from '../types/FormTypes';
import { Form, type Validators } from './Form';
import { TextInput } from './inputs/TextInput';
import { useFormRecord } from './useFormRecord';

type Data = { name: string; length: number; isEdited: boolean };

const id = FormTypes.serverLoginEdit;
const validators: Validators<Data> = {
  // Must stand before name, which reads the length written here. It amends the copy that Form
  // made, and void makes it report no error.
  count: (data) => void Object.assign(data, { length: data.name?.length }),
  name: ({ length = 0 }, name) => (length < 3 ? `The ${name} is too short.` : undefined),
};

function NameForm() {
  useFormRecord(id, { name: 'Gate' });
  const onChange = (data: Partial<Data>) => Object.assign(data, { isEdited: true });
  return (
    <Form<Data> id={id} header="Camera" validators={validators} onChange={onChange}>
      {({ name }, errors, change) => (
        <TextInput label="Name" formKey="name" value={name} helperText={errors.name} onChange={change} />
      )}
    </Form>
  );
}

test('each change is stored with what the validators make of it, until the form goes', async () => {
  const { unmount } = render(
    <StrictMode>
      <NameForm />
    </StrictMode>,
  );
  await new Promise<void>(runLater); // strict mode creates the form twice, each time in a turn of its own
  const field = page.getByLabelText('Name');
  await expect.element(field).toHaveValue('Gate');
  // No validator has the key foreign. Form copies the stored errors and overwrites only those of
  // its validators, so this one must survive.
  UiStateActions.setForm({ id, data: { name: 'Gate' }, errors: { foreign: 'From elsewhere.' } });

  await field.fill('Ga');
  await expect.element(field).toHaveAccessibleDescription('The name is too short.');
  await userEvent.keyboard('p{Enter}'); // a form that was sent would take the page of this test along
  // Ga has length 2 and fails, Gap has 3 and passes. The errors count and name are then there but
  // undefined, which toEqual passes over.
  expect(UiStateStore.getForm(id)).toEqual({
    data: { name: 'Gap', length: 3, isEdited: true },
    errors: { foreign: 'From elsewhere.' },
    isDirty: true,
  });

  unmount();
  await expect.poll(() => UiStateStore.getFormData(id)).toEqual({});
});
