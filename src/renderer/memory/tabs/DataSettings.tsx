/*
 * Stacks the export card above the delete card.
 */
import { DeleteCard } from './DeleteCard';
import { ExportCard } from './ExportCard';

export function DataSettings() {
  return (
    <div className="flex flex-col gap-3">
      <ExportCard />
      <DeleteCard />
    </div>
  );
}
