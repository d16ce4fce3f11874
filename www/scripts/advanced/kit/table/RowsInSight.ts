/** Knows which rows of a table are in sight, or up to one screen above or below: these are seen after the next turn of the wheel. */
export class RowsInSight<Row> {
  readonly #rows = new WeakMap<Element, Row>();
  readonly #elements = new Set<Element>();
  readonly #observer: IntersectionObserver;

  /** @param area the element that scrolls */
  constructor(area: Element, onChange: () => void) {
    const onMoved = (entries: readonly IntersectionObserverEntry[]) => {
      for (const { target, isIntersecting } of entries) {
        if (isIntersecting) this.#elements.add(target);
        else this.#elements.delete(target);
      }
      onChange();
    };
    this.#observer = new IntersectionObserver(onMoved, { root: area, rootMargin: '100% 0px' });
  }

  /** Goes by the row that an element has shown last. */
  follow(element: Element, row: Row): void {
    this.#rows.set(element, row);
    this.#observer.observe(element);
  }

  get rows(): Row[] {
    return [...this.#elements].flatMap((element) => this.#rows.get(element) ?? []);
  }
}
