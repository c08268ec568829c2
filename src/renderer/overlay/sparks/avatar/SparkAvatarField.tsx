import { createContext, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { AvatarLoop } from './avatarLoop';
import { SparkAvatarRenderer } from './sparkAvatarRenderer';

/** Null where no GPU canvas paints the avatars. */
export const SparkAvatarFieldContext = createContext<AvatarLoop | null>(null);

/** One canvas for all the avatars inside. It lies at `z-10`: whatever should cover an avatar goes above that. */
export function SparkAvatarField({ isActive, children }: { isActive: boolean; children: ReactNode }) {
  const fieldRef = useRef<HTMLDivElement>(null);
  const [loop] = useState(() => new AvatarLoop());
  const [renderer, setRenderer] = useState<SparkAvatarRenderer | null>(null);

  useLayoutEffect(() => {
    // Made here and not rendered, since a canvas whose context was given up cannot be used again.
    const canvas = document.createElement('canvas');
    canvas.className = 'pointer-events-none absolute inset-0 z-10 size-full';
    const newRenderer = new SparkAvatarRenderer(canvas);
    if (newRenderer.isAvailable) fieldRef.current?.append(canvas);
    setRenderer(newRenderer.isAvailable ? newRenderer : null);
    return () => {
      canvas.remove();
      newRenderer.dispose();
    };
  }, []);

  useEffect(() => (isActive && renderer ? loop.run(renderer) : undefined), [isActive, loop, renderer]);

  return (
    <div ref={fieldRef} className="relative isolate flex">
      <SparkAvatarFieldContext value={renderer && loop}>{children}</SparkAvatarFieldContext>
    </div>
  );
}
