import { useEffect, useState } from 'react';

/**
 * The Desk's screen for a `screenAt`, or the screenshot for an approval's id.
 * The last picture stays until the next one has arrived, so that the monitor does not flicker.
 */
export function useDeskImage(kind: 'screen' | 'approval', version: string | null): string | null {
  const [image, setImage] = useState<string | null>(null);

  useEffect(() => {
    if (!version) return;
    let isWanted = true;
    void pavu.getDeskImage(kind, kind === 'approval' ? version : undefined).then((result) => {
      if (isWanted && result.ok) setImage(result.value);
    });
    return () => {
      isWanted = false;
    };
  }, [kind, version]);

  return version ? image : null;
}
