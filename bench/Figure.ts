/** One measured value and the most, or least, that it may be. */
export type Figure = {
  name: string;
  value: number;
  limit: number;
  isLeast?: boolean;
  unit: string;
  /** What else was seen in the same run, and helps to read the value. */
  beside?: string;
};

/** The value as it is printed and judged. */
const writeValue = ({ value, unit }: Figure): string => value.toFixed(unit === '×' ? 2 : 1);

export function isKept(figure: Figure): boolean {
  const value = Number(writeValue(figure));
  return figure.isLeast ? value >= figure.limit : value <= figure.limit;
}

/** A line that says whether the promise is kept, and by how much. */
export function describeFigure(figure: Figure): string {
  const { name, limit, isLeast, unit, beside } = figure;
  const verdict = isKept(figure) ? 'kept  ' : 'BROKEN';
  const measured = `${writeValue(figure)} ${unit}`.trim();
  const wanted = `${isLeast ? 'at least' : 'at most'} ${limit} ${unit}`.trim();
  return `${verdict}  ${name}: ${measured}, wanted ${wanted}${beside ? ` (${beside})` : ''}`;
}

/** Whatever else the machine does disturbs some runs, so the middle one counts. */
export function medianOf(values: readonly number[]): number {
  return values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)] ?? Number.NaN;
}

/** Of times in milliseconds. */
export const mostWithinASecond = (times: readonly number[]): number =>
  Math.max(0, ...times.map((from) => times.filter((time) => time >= from && time < from + 1000).length));
