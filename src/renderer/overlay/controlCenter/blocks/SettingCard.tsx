import { type AriaAttributes, createContext, type ReactNode, useId } from 'react';
import { GlassCard } from './GlassCard';

/** Names the switch inside a card after the card. */
export const SettingLabelContext = createContext<AriaAttributes>({});

interface SettingCardProps {
  title: string;
  hint?: ReactNode;
  children: ReactNode;
}

export function SettingCard({ title, hint, children }: SettingCardProps) {
  const titleId = useId();
  const hintId = useId();
  return (
    <GlassCard className="flex items-center gap-6 rounded-2xl px-4.5 py-3.5">
      <SettingText title={title} titleId={titleId} hint={hint} hintId={hintId} />
      <SettingLabelContext value={{ 'aria-labelledby': titleId, 'aria-describedby': hint ? hintId : undefined }}>
        {children}
      </SettingLabelContext>
    </GlassCard>
  );
}

interface SettingTextProps extends Pick<SettingCardProps, 'title' | 'hint'> {
  titleId?: string;
  hintId?: string;
}

/** The words of a setting, which take the room that its control leaves. */
export function SettingText({ title, titleId, hint, hintId }: SettingTextProps) {
  return (
    <div className="min-w-0 flex-1">
      <p id={titleId} className="font-semibold text-[14px] leading-5">
        {title}
      </p>
      {hint && (
        <p id={hintId} className="mt-0.5 text-[12px] text-pavu-text-secondary leading-[17px]">
          {hint}
        </p>
      )}
    </div>
  );
}

/** Cards or choice rows, one under the other. */
export function CardStack({ children }: { children: ReactNode }) {
  return <div className="flex flex-col gap-2.5">{children}</div>;
}
