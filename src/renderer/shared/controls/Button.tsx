/*
 * A styled native button: the look is joined from a base, a variant and a size, and the remaining
 * props go straight to the element. It holds no state.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';

/**
 * Hover styles carry `enabled:` so that a disabled button does not react to the pointer. The
 * disabled primary also needs `bg-none`, as a gradient would cover its flat colour.
 */
const variantClassNames = {
  primary: [
    'bg-pavu-gradient text-white shadow-pavu-glow enabled:hover:brightness-110 enabled:active:brightness-95',
    'disabled:bg-white/6 disabled:bg-none disabled:text-pavu-text-tertiary disabled:shadow-none',
  ],
  secondary: [
    'border border-pavu-border bg-white/6 text-pavu-text-primary disabled:opacity-55',
    'enabled:hover:border-pavu-border-strong enabled:hover:bg-white/10',
  ],
  caution: 'bg-pavu-amber text-pavu-void enabled:hover:brightness-110 disabled:opacity-40',
  danger: 'bg-pavu-danger text-pavu-void enabled:hover:brightness-110 disabled:opacity-40',
  ghost: 'text-pavu-text-secondary enabled:hover:bg-white/6 enabled:hover:text-pavu-text-primary disabled:opacity-55',
};

const sizeClassNames = {
  sm: 'h-7 rounded-full px-3 text-[12px]',
  md: 'h-9 rounded-xl px-4 text-[13px]',
  lg: 'h-12 rounded-2xl px-7 text-[15px]',
};

interface ButtonProps extends ComponentProps<'button'> {
  variant?: keyof typeof variantClassNames;
  size?: keyof typeof sizeClassNames;
}

export function Button({ variant = 'primary', size = 'md', className, ...buttonProps }: ButtonProps) {
  // The props are spread last, so a caller can replace `type`, for example with `submit`.
  // `className` is taken out beforehand and added to the built-in classes, not put in their place.
  return (
    <button
      type="button"
      className={clsx(
        'window-no-drag inline-flex items-center justify-center gap-2 whitespace-nowrap font-semibold transition duration-200',
        variantClassNames[variant],
        sizeClassNames[size],
        className,
      )}
      {...buttonProps}
    />
  );
}
