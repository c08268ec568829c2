import { renderPage } from '@renderer/shared/renderPage';
import { OverlayRoot } from './OrbOverlay';
import './overlay.css';

renderPage('overlay', <OverlayRoot />);
