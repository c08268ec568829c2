/*
 * Shows what the cloud state has to say above the settings: a required update with a download
 * button, an announcement, or both, with the update first.
 */
import { Button } from '@renderer/shared/controls/Button';
import { sendAction } from '@renderer/shared/pavuBridge';
import { Notice } from '../blocks/Notice';
import type { SectionProps } from '../viewProps';

export function SettingsBanners({ companionState }: SectionProps) {
  const { isUpdateRequired, announcement } = companionState.cloud;
  // Returning early keeps an empty wrapper and its bottom margin off the page. An empty
  // announcement counts as none.
  if (!isUpdateRequired && !announcement) return null;
  return (
    <div className="mb-6 flex flex-col gap-2">
      {isUpdateRequired && (
        <Notice tone="warning" className="flex items-center justify-between gap-4">
          This version of Pavu is out of date.
          <Button variant="secondary" size="sm" onClick={() => sendAction({ type: 'openWebPage', page: 'download' })}>
            Download the latest
          </Button>
        </Notice>
      )}
      {announcement && <Notice tone="info">{announcement}</Notice>}
    </div>
  );
}
