/** Longer ones say nothing more, and would fill the log. */
const LONGEST_TEXT = 2000;

/** Of more than this, secrets aren't looked for: a web service may refuse with megabytes, and the page would stand still. */
const LONGEST_SEARCH = 2 * LONGEST_TEXT;

/** Where a text was cut off, its last characters may be half a secret, which nothing tells from a harmless word. */
const HALF_SECRET = 100;

/** What tells of a record and its state. Everything else may be a password, a session or the body of a reply. */
const TOLD_MEMBERS = ['id', 'name', 'type', 'status', 'statusText', 'errorCode', 'errorText', 'message'];

/** The text of a logged value, without secrets: the log is sent to support. */
export function textOf(value: unknown): string {
  try {
    const text = rawText(value);
    const told = withoutSecrets(text.slice(0, LONGEST_SEARCH));
    const end = text.length > LONGEST_SEARCH ? Math.max(0, told.length - HALF_SECRET) : told.length;
    return told.slice(0, Math.min(end, LONGEST_TEXT));
  } catch {
    return '(unreadable)'; // a value may fail when it is asked for its text; logging never does
  }
}

function rawText(value: unknown): string {
  if (value instanceof Error) return errorText(value);
  if (value instanceof Date) return value.toISOString();
  if (Array.isArray(value)) return `[${value.map(rawText).join(', ')}]`;
  if (typeof value === 'function') return 'function';
  if (typeof value !== 'object' || value === null) return String(value);
  const told = TOLD_MEMBERS.map((name) => [name, Reflect.get(value, name)] as const).filter(([, member]) =>
    ['string', 'number', 'boolean'].includes(typeof member),
  );
  return `{${told.map(([name, member]) => `${name}: ${member}`).join(', ')}}`;
}

/** Some browsers begin the stack with the message, others leave it out. */
function errorText(error: Error): string {
  // A text that is no JSON is quoted in the message: it may be a reply, or a document with passwords.
  if (error instanceof SyntaxError) return `${error.name}: (unreadable text)\n${callsOf(error)}`.trimEnd();
  const title = String(error);
  const stack = error.stack ?? '';
  return stack.startsWith(title) ? stack : `${title}\n${stack}`.trimEnd();
}

/** The stack without the message, which may read otherwise there than in the error itself. */
function callsOf({ name, stack = '' }: Error): string {
  if (!stack.startsWith(name)) return stack;
  const lines = stack.split('\n');
  return lines.slice(lines.findLastIndex((line) => !line.startsWith('    at ')) + 1).join('\n');
}

/**
 * What sessions are called: 0x1f by older recorders, a GUID by newer ones. Tokens and keys are long numbers of the same
 * digits. The first part keeps a size such as 640x480, and yet finds a session after an encoded blank.
 */
const SESSION = /(^|\D|%[\da-f]{2})0x[\da-f]+|[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}|[\da-f]{16,}/gi;

/** Hides the query and the log-in of addresses, the values of form fields, and what a refusal may repeat of a log-in. */
const withoutSecrets = (text: string): string =>
  text
    .replace(/\?\S+/g, '?...')
    .replace(/=\S+/g, '=...')
    .replace(/:\/\/\S*@/g, '://')
    .replace(/\bBearer\s+\S+/gi, 'Bearer ...')
    .replace(SESSION, '$1...');
