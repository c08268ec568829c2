/*
 * Renders the consent card as the page called 'consent'.
 */
import { renderPage } from '@renderer/shared/page/renderPage';
import { ConsentCard } from './ConsentCard';

renderPage('consent', <ConsentCard />);
