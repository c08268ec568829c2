import type { CompanionState } from '@common/companion/companionState';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { ErrorBoundary } from '@renderer/shared/page/ErrorBoundary';
import { useState } from 'react';
import { settingsBoxDesignSize } from '../settingsBox/boxMetrics';
import { shownViewFor } from './availability';
import { Backdrop } from './frame/Backdrop';
import { FailedView } from './frame/FailedView';
import { RevealPart } from './frame/RevealPart';
import { isFullWidthTab } from './frame/tabLooks';
import { applyRoute, firstNavigation, type Navigate, navigated } from './navigation';
import { SettingsPage } from './settings/SettingsPage';
import { tabView } from './tabView';

interface SettingsBoxContentProps {
  isBackgroundVisible: boolean;
  isContentVisible: boolean;
  scale: number;
  route: ControlCenterRoute | undefined;
  /** Changes whenever a route is handed over, even the same one again. */
  routeNonce: number;
}

/** The control center. */
export function SettingsBoxContent(props: SettingsBoxContentProps) {
  const companionState = useCompanionStore((store) => store.companionState);
  return companionState && <ControlCenter {...props} companionState={companionState} />;
}

function ControlCenter(props: SettingsBoxContentProps & { companionState: CompanionState }) {
  const { companionState, isBackgroundVisible, isContentVisible, scale, route, routeNonce } = props;
  const [navigation, setNavigation] = useState(firstNavigation);
  const [appliedNonce, setAppliedNonce] = useState<number>();
  if (routeNonce !== appliedNonce) {
    // While rendering, so that the view of the last opening never shows for a frame.
    setAppliedNonce(routeNonce);
    setNavigation(applyRoute(navigation, route, companionState));
  }

  const navigate: Navigate = (changes) => setNavigation((current) => navigated(current, changes));
  const page = { companionState, navigation, navigate, isContentVisible };
  const shownView = shownViewFor(navigation.view, companionState);
  const view = shownView !== 'settings' && tabView(shownView, page);

  return (
    <div className="relative" style={{ ...settingsBoxDesignSize, zoom: scale }}>
      <Backdrop isVisible={isBackgroundVisible} hasColumn={!view || !isFullWidthTab(shownView)} />
      {view ? (
        <RevealPart
          isVisible={isContentVisible}
          order={0}
          className="absolute inset-0 flex *:only:min-w-0 *:only:flex-1"
        >
          <ErrorBoundary
            key={shownView}
            fallback={<FailedView onOpenSettings={() => navigate({ view: 'settings' })} />}
          >
            {view}
          </ErrorBoundary>
        </RevealPart>
      ) : (
        <SettingsPage {...page} />
      )}
    </div>
  );
}
