/*
 * Renders the control center at its design size and zooms it to `scale`. Navigation holds the view
 * that was asked for, `shownViewFor` turns it into one that the current state allows, and the
 * outcome is either a tab inside an error boundary or the settings page. The boundary is keyed by
 * the shown view, so moving to another view clears a failure.
 */
import type { CompanionState } from '@common/companion/companionState';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { ErrorBoundary } from '@renderer/shared/page/ErrorBoundary';
import { settingsBoxDesignSize } from '../settingsBox/boxMetrics';
import { shownViewFor } from './availability';
import { Backdrop } from './frame/Backdrop';
import { FailedView } from './frame/FailedView';
import { RevealPart } from './frame/RevealPart';
import { isFullWidthTab } from './frame/tabLooks';
import { SettingsPage } from './settings/SettingsPage';
import { tabView } from './tabView';
import { useNavigation } from './useNavigation';

interface SettingsBoxContentProps {
  /**
   * Separate from the content's flag, so that the backdrop and what stands on it can appear and
   * vanish at different times.
   */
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
  const [navigation, navigate] = useNavigation(route, routeNonce, companionState);
  const page = { companionState, navigation, navigate, isContentVisible };
  // Worked out on every render and not written back to the navigation here. A view that was held
  // back can therefore appear as soon as the state allows it.
  const shownView = shownViewFor(navigation.view, companionState);
  // False for settings, which leads to the settings page below and gives the backdrop its column.
  // A tab gets the column unless it is a full-width one.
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
