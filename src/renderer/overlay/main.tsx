/*
 * Renders the overlay's root component through renderPage, with the overlay's own styles loaded.
 */
import { renderPage } from '@renderer/shared/page/renderPage';
import { OverlayRoot } from './OrbOverlay';
import './overlay.css';

renderPage('overlay', <OverlayRoot />);
