/** Throws when a glyph that is used has no drawing, or a drawing has no use. */
export function checkDrawings(used: Iterable<string>, drawn: Iterable<string>): void {
  const usedNames = new Set(used);
  const drawnNames = new Set(drawn);
  const problems = [
    ...[...usedNames].filter((name) => !drawnNames.has(name)).map((name) => `"${name}" has no drawing`),
    ...[...drawnNames].filter((name) => !usedNames.has(name)).map((name) => `no icon uses "${name}"`),
  ];
  if (problems.length > 0) throw new Error(`The icon font cannot be made: ${problems.join(', ')}.`);
}
