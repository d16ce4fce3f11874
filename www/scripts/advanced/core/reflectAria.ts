/**
 * Firefox has the attributes that tell screen readers of an element, but only since version 119 the properties of the same names.
 * In an older one, what is written there would reach neither a screen reader nor a style sheet.
 */
const NAMES =
  'Atomic AutoComplete BrailleLabel BrailleRoleDescription Busy Checked ColCount ColIndex ColIndexText ColSpan Current ' +
  'Description Disabled Expanded HasPopup Hidden Invalid KeyShortcuts Label Level Live Modal MultiLine MultiSelectable ' +
  'Orientation Placeholder PosInSet Pressed ReadOnly Relevant Required RoleDescription RowCount RowIndex RowIndexText ' +
  'RowSpan Selected SetSize Sort ValueMax ValueMin ValueNow ValueText';

function reflect(property: string, attribute: string): void {
  Object.defineProperty(Element.prototype, property, {
    configurable: true,
    get(this: Element) {
      return this.getAttribute(attribute);
    },
    set(this: Element, value: string | null) {
      if (value === null) this.removeAttribute(attribute);
      else this.setAttribute(attribute, value);
    },
  });
}

if (!('role' in Element.prototype)) {
  reflect('role', 'role');
  for (const name of NAMES.split(' ')) reflect(`aria${name}`, `aria-${name.toLowerCase()}`);
}

export {};
