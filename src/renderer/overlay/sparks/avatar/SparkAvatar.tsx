/*
 * Renders an empty round span that holds an avatar's place in the layout. Inside a field it
 * registers itself with the field's loop and stays transparent; elsewhere it paints its own
 * gradient.
 */
import type { AgentStatus } from '@common/sparks/agentsState';
import { sparkGradientCss, sparkIdentityFor } from '@common/sparks/sparkIdentity';
import clsx from 'clsx';
import { use, useLayoutEffect, useRef } from 'react';
import type { AvatarSubject } from './livingAvatar';
import { SparkAvatarFieldContext } from './SparkAvatarField';

const clipAttributeName = 'data-spark-avatar-clip';

/** Spread on a scrolling area, it fades the avatars inside out at its edges. */
export const sparkAvatarClipAttribute = { [clipAttributeName]: 'true' } as const;

/**
 * Used only without a field. `satisfies` demands a tone for each status yet keeps the literal
 * types.
 */
const stillTones = {
  working: 'live',
  done: 'live',
  needs_you: 'needs',
  queued: 'muted',
  failed: 'muted',
  stopped: 'muted',
} as const satisfies Record<AgentStatus, string>;

interface SparkAvatarProps extends AvatarSubject {
  size: number;
  className?: string;
}

/** A placeholder that the field paints over; without a field it is a still gradient. */
export function SparkAvatar({ agentId, status, size, className }: SparkAvatarProps) {
  const field = use(SparkAvatarFieldContext);
  const elementRef = useRef<HTMLSpanElement>(null);
  // The loop reads this ref on each frame. A new status therefore needs no new registration, which
  // would start a fresh avatar and lose its clock and its easing.
  const subject = useRef({ agentId, status });

  useLayoutEffect(() => {
    subject.current = { agentId, status };
  }, [agentId, status]);

  useLayoutEffect(() => {
    const element = elementRef.current;
    if (!element) return;
    // The returned function unregisters the avatar on unmount or when the field changes.
    return field?.register({ element, subject, clipElement: element.closest(`[${clipAttributeName}]`) });
  }, [field]);

  const background = field ? undefined : sparkGradientCss(sparkIdentityFor(agentId), stillTones[status]);
  return (
    <span
      ref={elementRef}
      aria-hidden
      className={clsx('block shrink-0 rounded-full', className)}
      style={{ width: size, height: size, background }}
    />
  );
}
