/*
 * Renders a CSV preview as a table whose header stays in view while the rows scroll. The header
 * decides the columns: cells beyond its length are not shown, and a row that is too short gets
 * empty cells.
 */
import type { ArtifactPreview } from '@common/sparks/agentFiles';
import { byPosition } from '@renderer/shared/byPosition';
import clsx from 'clsx';

interface CsvTableProps {
  preview: Extract<ArtifactPreview, { kind: 'csv' }>;
  /**
   * Left out, it shows all rows that the preview holds, since slice with an undefined end runs to
   * the last one.
   */
  maxRows?: number;
  isCompact?: boolean;
}

export function CsvTable({ preview: { header, rows }, maxRows, isCompact = false }: CsvTableProps) {
  const cellClassName = clsx('max-w-60 truncate px-3.5', isCompact ? 'py-1.25' : 'py-2');
  // Positions serve as keys because column names may repeat or be blank.
  const columns = byPosition(header);
  return (
    <table className="min-w-full border-separate border-spacing-0 text-left text-[12px] tabular-nums">
      <thead className="sticky top-0 bg-pavu-surface-raised">
        <tr>
          {columns.map(([column, name]) => (
            <th key={column} title={name} className={clsx(cellClassName, 'font-semibold text-pavu-text-primary')}>
              {name}
            </th>
          ))}
        </tr>
      </thead>
      <tbody className="text-pavu-text-secondary">
        {byPosition(rows.slice(0, maxRows)).map(([position, cells]) => (
          <tr key={position} className="even:bg-white/2">
            {columns.map(([column]) => (
              <td key={column} title={cells[column]} className={clsx(cellClassName, 'border-white/5 border-t')}>
                {cells[column]}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
