/*
 * Runs the export and shows where the file went or why there is none. The button is disabled from
 * the click until the call ends, so exports started here do not overlap.
 */
import { errorMessage } from '@common/errors';
import { Button } from '@renderer/shared/controls/Button';
import { useState } from 'react';
import { DataCard, type Outcome } from './DataCard';

export function ExportCard() {
  const [isExporting, setIsExporting] = useState(false);
  const [outcome, setOutcome] = useState<Outcome | null>(null);

  async function exportMemory(): Promise<void> {
    setOutcome(null);
    setIsExporting(true);
    try {
      // A result other than 'saved' is no exception but still counts as unsuccessful, with the
      // message it brought.
      const { status, filePath, message } = await pavu.exportMemory();
      setOutcome(
        status === 'saved' ? { isSuccess: true, text: `Saved to ${filePath}` } : { isSuccess: false, text: message },
      );
    } catch (error) {
      setOutcome({ isSuccess: false, text: errorMessage(error) });
    }
    // Reached after success and failure alike, since the catch above turns a rejected call into an
    // outcome.
    setIsExporting(false);
  }

  return (
    <DataCard
      title="Export your memory"
      description="Everything Pavu remembers as one JSON file: your profile, facts (including ones that are no longer true), procedures, moments and the log of every change."
      outcome={outcome}
    >
      <Button variant="secondary" disabled={isExporting} onClick={exportMemory}>
        {isExporting ? 'Exporting…' : 'Export…'}
      </Button>
    </DataCard>
  );
}
