import type { ReactNode } from 'react';
import UiStateActions from '../actions/UiStateActions';
import { useStores } from '../libs/useStores';
import UiStateStore from '../stores/UiStateStore';
import type { FormErrors, FormType, FormValues } from '../types/FormTypes';
import styles from './Form.module.css';
import { Header } from './pageSections/Header';

/** Each gives what is wrong, or nothing. They run in their order, and each sees what those before have amended. */
export type Validators<Data> = Readonly<
  Record<string, (data: Partial<Data>, name: string) => string | undefined>
>;

/** Writes one field. It fits the fields of the kit, which report their text and their `formKey`. */
export type FormChange<Data> = (value: Data[keyof Data], key: keyof Data & string) => void;

type FormProps<Data> = {
  id: FormType;
  header: string;
  validators?: Validators<Data>;
  /** Hears of each change after the validators, and may amend the data as they do. */
  onChange?: (data: Partial<Data>, errors: FormErrors) => void;
  /** Draws the fields. They are all missing until the form is created. */
  children: (data: Readonly<Partial<Data>>, errors: FormErrors, change: FormChange<Data>) => ReactNode;
  className?: string;
};

/** A form whose data and errors stand in `UiStateStore`, where the tool bar of its page can see them too. */
export function Form<Data extends FormValues>({
  id,
  header,
  validators = {},
  onChange,
  children,
  className,
}: FormProps<Data>) {
  const shown = useStores(() => UiStateStore.getForm(id));

  // From the store, not from what is drawn: several changes may come before the next drawing, and some much later.
  const change: FormChange<Data> = (value, key) => {
    const data = { ...UiStateStore.getFormData(id), [key]: value } as Partial<Data>;
    const errors = { ...UiStateStore.getFormErrors(id) };
    for (const [name, validate] of Object.entries(validators)) errors[name] = validate(data, name);
    onChange?.(data, errors);
    UiStateActions.setForm({ id, data, errors });
  };

  return (
    <form className={className} noValidate onSubmit={(event) => event.preventDefault()}>
      <Header className={styles.header}>{header}</Header>
      <div className={styles.content}>{children(shown.data as Partial<Data>, shown.errors, change)}</div>
    </form>
  );
}
