/*
 * Renders the content of one thing according to its kind. Lists are the only kind that is edited
 * here: ticking and removing go to the sheet's store, and no copy of the items is kept, so a
 * change shows once new props arrive. Docs, tables and timelines are only displayed, and watches
 * are passed on to their own view together with the desk overview.
 */
import type { DeskOverview } from '@common/desk/deskState';
import type { PlaceThing, PlaceThingOf } from '@common/places/placeThing';
import { byPosition } from '@renderer/shared/byPosition';
import { CheckIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import type { PlaceSheetStore } from './placeSheetStore';
import { Absent, dayAndMonth, RemoveButton } from './sheetParts';
import { WatchView } from './WatchView';

const doneClassName = 'text-pavu-text-tertiary line-through';
/**
 * Shared by docs and tables: a long one scrolls inside its own box instead of stretching the
 * sheet.
 */
const scrollingClassName = 'max-h-55 select-text overflow-auto';

interface ThingBodyProps {
  thing: PlaceThing;
  sheet: PlaceSheetStore;
  deskOverview: DeskOverview | null;
}

/**
 * `kind` tells the variants apart, so within each case TypeScript knows the matching body. A new
 * kind needs its own case here.
 */
export function ThingBody({ thing, sheet, deskOverview }: ThingBodyProps) {
  switch (thing.kind) {
    case 'list':
      return <ListBody list={thing} sheet={sheet} />;
    case 'doc':
      return thing.body.text ? (
        <p className={clsx(scrollingClassName, 'whitespace-pre-wrap text-pavu-text-secondary')}>{thing.body.text}</p>
      ) : (
        <Absent>Empty</Absent>
      );
    case 'table':
      return <TableBody {...thing.body} />;
    case 'timeline':
      return <TimelineBody {...thing.body} />;
    case 'watch':
      return <WatchView watch={thing} deskOverview={deskOverview} />;
  }
}

/**
 * The box is controlled by `item.done`, so a click alone does not tick it; it changes when the
 * store's update comes back as a new item. `appearance-none` removes the browser's own tick, hence
 * the icon laid over it, which ignores the pointer so that clicks reach the box.
 */
function ListBody({ list, sheet }: { list: PlaceThingOf<'list'>; sheet: PlaceSheetStore }) {
  // Returning early avoids an empty list element, which would show nothing at all.
  if (list.body.items.length === 0) return <Absent>Empty</Absent>;
  return (
    <ul className="space-y-1.5">
      {list.body.items.map((item) => (
        <li key={item.id} className="group flex gap-2">
          <label className="relative flex min-w-0 flex-1 cursor-pointer gap-2.5">
            <input
              type="checkbox"
              checked={item.done}
              onChange={() => sheet.toggleItem(list.id, item)}
              className="mt-0.5 size-4 shrink-0 cursor-pointer appearance-none rounded-[5px] border border-white/28 transition-colors checked:border-transparent checked:bg-pavu-violet"
            />
            {item.done && (
              <CheckIcon size={11} className="pointer-events-none absolute top-[4.5px] left-[2.5px] text-white" />
            )}
            <span className={clsx('whitespace-pre-line', item.done && doneClassName)}>{item.text}</span>
          </label>
          <RemoveButton title="Remove" label={`Remove ${item.text}`} onClick={() => sheet.removeItem(list.id, item)} />
        </li>
      ))}
    </ul>
  );
}

/**
 * Columns, rows and cells are plain values without ids and may repeat, so their position serves as
 * the key. Cells are not matched against the columns: a short row just ends early. A table without
 * columns drops its header but still shows its rows.
 */
function TableBody({ columns, rows }: PlaceThingOf<'table'>['body']) {
  // `wrap-normal` undoes the `wrap-anywhere` inherited from the sheet, so a wide table scrolls
  // sideways instead of breaking words. The header sticks to the top of this box, as it is the one
  // that scrolls.
  return (
    <div className={clsx(scrollingClassName, 'wrap-normal rounded-lg')}>
      <table className="w-full text-left text-[12px]">
        {columns.length > 0 && (
          <thead className="sticky top-0 bg-pavu-surface-raised text-pavu-text-secondary">
            <tr>
              {byPosition(columns).map(([position, name]) => (
                <th key={position} className="px-2.5 py-1 font-semibold">
                  {name}
                </th>
              ))}
            </tr>
          </thead>
        )}
        <tbody className="divide-y divide-white/5">
          {byPosition(rows).map(([row, cells]) => (
            <tr key={row}>
              {byPosition(cells).map(([position, cell]) => (
                <td key={position} className="whitespace-pre-line px-2.5 py-1 align-top">
                  {cell}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

/**
 * Events keep the order in which they come; nothing is sorted here, so an undated one stays where
 * it stands. The fixed width of the date column lines the titles up.
 */
function TimelineBody({ events }: PlaceThingOf<'timeline'>['body']) {
  return (
    <ol className="select-text space-y-1.5">
      {events.map(({ id, at, title, done }) => (
        <li key={id} className="flex gap-2.5">
          <span className="w-13 shrink-0 text-[12px] text-pavu-periwinkle tabular-nums">
            {at ? dayAndMonth(at) : 'Undated'}
          </span>
          <span className={clsx(done && doneClassName)}>{title}</span>
        </li>
      ))}
    </ol>
  );
}
