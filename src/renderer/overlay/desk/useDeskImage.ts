import { whileWanted } from '@renderer/shared/whileWanted';
import { useEffect, useState } from 'react';

/**
 * The Desk's screen for a `screenAt`, or the screenshot for an approval's id.
 * The last picture stays until the next one has arrived, so that the monitor does not flicker.
 */
export function useDeskImage(kind: 'screen' | 'approval', version: string | null): string | null {
  const [image, setImage] = useState<string | null>(null);

  useEffect(() => {
    if (!version) return;
    return whileWanted(pavu.getDeskImage(kind, kind === 'approval' ? version : undefined), (result) => {
      if (result.ok) setImage(result.value);
    });
  }, [kind, version]);

  return version ? image : null;
}
