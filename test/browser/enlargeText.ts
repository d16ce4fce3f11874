import { onTestFinished } from 'vitest';

/** Enlarges all text by a factor, as a phone does for those who ask for that, until the running test ends. */
export function enlargeText(factor: number): void {
  const enlarge = (value: string) =>
    value.replace(/([\d.]+)(px|pt)/g, (_, size, unit) => `${factor * Number(size)}${unit}`);
  for (const { style } of [...document.styleSheets].flatMap(({ cssRules }) => findStyles(cssRules))) {
    const tokens = [...style].filter((name) => name.startsWith('--type-'));
    const own = style.getPropertyValue('font') ? ['font'] : ['font-size', 'line-height'];
    for (const name of [...tokens, ...own]) {
      const value = style.getPropertyValue(name);
      if (enlarge(value) === value) continue;
      style.setProperty(name, enlarge(value));
      onTestFinished(() => style.setProperty(name, value));
    }
  }
}

const findStyles = (rules: CSSRuleList): CSSStyleRule[] =>
  [...rules].flatMap((rule) => {
    if (rule instanceof CSSStyleRule) return [rule];
    return rule instanceof CSSGroupingRule ? findStyles(rule.cssRules) : [];
  });
