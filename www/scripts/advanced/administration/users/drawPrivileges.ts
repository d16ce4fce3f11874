/*
 * Turns the privileges of a group into tree rows, one for an area and its privileges as children.
 * What the group holds sets the ticks, and what is offered decides which rows exist. A click
 * changes nothing here: it reports values and a direction through `onChange`, and new ticks need
 * another call with the changed group.
 */
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import { _ } from '../../core/texts';
import type { TreeRow } from '../../kit/tree/TreeRow';
import { privilegesOf } from './groupRights';
import { type Area, areas, valuesOf } from './privileges';

type PrivilegesConfig = {
  group: UserGroup;
  /** What the administrator may do. Nothing else is shown, nor can it be given. */
  offered: readonly number[];
  isLocked: boolean;
  onChange: (values: readonly number[], isGiven: boolean) => void;
};

/** What a group may do, as rows of a tree. */
export function drawPrivileges({ group, offered, isLocked, onChange }: PrivilegesConfig): TreeRow[] {
  const held = privilegesOf(group);
  const has = (value: number) => held.includes(value);

  const drawArea = (area: Area): TreeRow[] => {
    const { key, name, picture, base } = area;
    const isOffered = (value: number) => offered.includes(value);
    const privileges = area.privileges.filter(({ value }) => isOffered(value));
    // An area with a base stands or falls with it, even if no other privilege is offered; one
    // without a base needs at least one.
    if (base === undefined ? privileges.length === 0 : !isOffered(base)) return [];
    const given = privileges.filter(({ value }) => has(value));
    // A held base ticks the box whatever is missing below it. Without a base, 2 of 3 given makes
    // 'mixed'.
    const isWhole = base === undefined ? given.length === privileges.length : has(base);
    return [
      {
        key,
        name: _(name),
        picture,
        look: key,
        tick: !isWhole && given.length > 0 ? 'mixed' : `${isWhole}`,
        isTickLocked: isLocked,
        // A mixed box isn't whole, so pressing it gives all that is offered.
        onTick: () => onChange(valuesOf(area).filter(isOffered), !isWhole),
        startsClosed: key !== 'live',
        children: privileges.map(({ value, name, picture }) => ({
          key: `${value}`,
          name: _(name),
          picture,
          look: `item-${value}`,
          tick: `${has(value)}`,
          isDisabled: isLocked,
          // A privilege is of no use in an area that stays closed.
          onClick: () => onChange(base === undefined || has(value) ? [value] : [base, value], !has(value)),
        })),
      },
    ];
  };
  return areas.flatMap(drawArea);
}
