/*
 * Renders the permission guide's page as one of two views: the drag bar when the URL says
 * `role=bar`, else the panel. It draws nothing until the store holds a state with a step.
 */
import { useCompanionStore } from '@renderer/shared/companionStore';
import { renderPage } from '@renderer/shared/page/renderPage';
import { DragBar } from './DragBar';
import { GuidePanel } from './GuidePanel';

const isBar = new URLSearchParams(location.search).get('role') === 'bar';

function PermissionGuidePage() {
  const companionState = useCompanionStore((store) => store.companionState);
  const step = companionState?.permissionGuide.step;
  if (!step) return null;
  return isBar ? <DragBar step={step} /> : <GuidePanel step={step} companionState={companionState} />;
}

renderPage('permissionGuide', <PermissionGuidePage />);
