import { formatString } from './formatString';

/** Month, day and year, as English texts have them. No translation reads so. */
const ENGLISH = '{0}/{1}/{2}';

const FIELDS: readonly string[] = ['month', 'day', 'year'];

/** The same in the order in which people write it where this locale is at home. */
const orderIn = (locale?: string): string =>
  new Intl.DateTimeFormat(locale, { calendar: 'gregory' })
    .formatToParts()
    .flatMap(({ type }) => (FIELDS.includes(type) ? `{${FIELDS.indexOf(type)}}` : []))
    .join('/');

/**
 * A date in numbers, by the pattern of the user's language. English is spoken in many regions, and stands in for each language
 * that has no translation. There the order is that of the browser, whose own fields for dates are on the same pages. What it
 * names as its language may be none: "C", on a computer that was set up without any.
 */
export const numericDate = (pattern: string, fields: readonly unknown[], locale?: string): string =>
  formatString(pattern === ENGLISH ? orderIn(locale) : pattern, fields);
