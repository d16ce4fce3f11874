/** Milliseconds between two looks at what the password manager has filled in, of which no event tells. */
const PERIOD = 100;

/** Tells whether something is in all fields of a log-in, at once and whenever that changes, until the returned function is called. */
export function watchFields(
  fields: readonly HTMLInputElement[],
  tell: (areFilled: boolean) => void,
): () => void {
  const listening = new AbortController();
  let told: boolean | undefined;
  const look = () => {
    const areFilled = fields.every(isFilled);
    if (areFilled !== told) tell(areFilled);
    told = areFilled;
  };
  for (const field of fields) field.addEventListener('input', look, listening);
  const timer = setInterval(look, PERIOD);
  look();
  return () => {
    clearInterval(timer);
    listening.abort();
  };
}

/** What was filled in as the page has loaded, some browsers keep from scripts until the first press. By then it is there. */
function isFilled(field: HTMLInputElement): boolean {
  const { type, value } = field;
  const text = type === 'password' ? value : value.trim(); // a blank may have been pasted with a name
  return text !== '' || field.matches(':-webkit-autofill');
}
