/**
 * Gives the page `noteDrawn`, and `takeDrawn`, which tells what React has drawn since then: how many components, in how
 * many rows of lists and of settings they lie, and how often each place was drawn, be it a row or something outside of
 * rows. `noteDrawn` may be told what else counts as a row. Monitors don't count, since nothing of them is seen. This stands
 * in the place of React's developer tools, which a built page serves too.
 */
Object.assign(
  window,
  (() => {
    type Fiber = {
      flags: number;
      stateNode: unknown;
      child: Fiber | null;
      sibling: Fiber | null;
      return: Fiber | null;
      alternate: Fiber | null;
    };
    /** React sets this flag, for its developer tools alone, where it has called a component. */
    const HAS_DRAWN = 1;

    const ROWS = 'li, section > div';
    let rows = ROWS;

    /** One for each component. There is no list while nobody asks: making it costs time. */
    let drawn: { row?: Element | null; place?: Element; turn: number }[] | undefined;
    let turn = 0;

    const findElement = (fiber: Fiber | null, next: 'child' | 'return'): Element | undefined => {
      if (!fiber) return undefined;
      return fiber.stateNode instanceof Element ? fiber.stateNode : findElement(fiber[next], next);
    };

    const isSeen = (fiber: Fiber): boolean => {
      for (let child = fiber.child; child; child = child.sibling)
        if (child.stateNode instanceof Node || isSeen(child)) return true;
      return false;
    };

    const look = (fiber: Fiber): void => {
      if (drawn && fiber.flags & HAS_DRAWN && isSeen(fiber)) {
        const element = findElement(fiber, 'child') ?? findElement(fiber, 'return');
        const row = element?.closest(rows);
        drawn.push({ row, place: row ?? element, turn });
      }
      if (fiber.child === fiber.alternate?.child) return; // React has left alone what lies below
      for (let child = fiber.child; child; child = child.sibling) look(child);
    };

    return {
      __REACT_DEVTOOLS_GLOBAL_HOOK__: {
        supportsFiber: true,
        inject: () => 1,
        onCommitFiberRoot(_renderer: number, { current }: { current: Fiber }) {
          turn += 1;
          if (drawn) look(current);
        },
      },
      noteDrawn(selector = ROWS) {
        rows = selector;
        drawn = [];
      },
      takeDrawn() {
        const taken = drawn ?? [];
        drawn = undefined;
        const turns = new Map<Element | undefined, Set<number>>();
        for (const { place, turn } of taken) turns.set(place, (turns.get(place) ?? new Set()).add(turn));
        return {
          components: taken.length,
          rows: new Set(taken.map(({ row }) => row).filter(Boolean)).size,
          places: [...turns.values()].map(({ size }) => size),
        };
      },
    };
  })(),
);
