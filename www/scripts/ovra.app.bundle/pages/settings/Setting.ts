/** Something that the user can set, wherever it is kept. A change counts at once. */
export type Setting<Value extends boolean | number> = {
  get: () => Value;
  set: (value: Value) => void;
};
