import { AmbientBackground } from '@renderer/shared/decoration/AmbientBackground';
import clsx from 'clsx';
import { settingsSidebarWidth } from '../../settingsBox/boxMetrics';

/** Under a view with a column it has a lighter strip; under one without, a veil that darkens the edges. */
export function Backdrop({ isVisible, hasColumn }: { isVisible: boolean; hasColumn: boolean }) {
  return (
    <div
      className={clsx(
        'absolute inset-0 transition-opacity ease-out',
        isVisible ? 'duration-220' : 'opacity-0 duration-140',
      )}
    >
      <AmbientBackground />
      {hasColumn ? (
        <div
          className="absolute inset-y-0 left-0 border-white/6 border-r bg-white/1.5"
          style={{ width: settingsSidebarWidth }}
        />
      ) : (
        <div className="absolute inset-0 bg-radial from-30% from-transparent to-pavu-void/70" />
      )}
    </div>
  );
}
