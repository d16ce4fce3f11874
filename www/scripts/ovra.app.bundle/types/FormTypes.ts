/** The forms whose data `UiStateStore` keeps while they are shown. */
export const FormTypes = {
  serverLoginEdit: 'serverLoginEdit',
  serverStartPageAdd: 'serverStartPageAdd',
} as const;

export type FormType = (typeof FormTypes)[keyof typeof FormTypes];

/** By the key of the field. */
export type FormValues = Readonly<Record<string, unknown>>;

/** By the name of the validator; nothing where it has found no fault. */
export type FormErrors = Readonly<Record<string, string | undefined>>;

export type FormRecord = {
  data: FormValues;
  errors: FormErrors;
  /** Whether the user has changed anything since the form was created or reset. */
  isDirty: boolean;
};
