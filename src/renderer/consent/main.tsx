import { renderPage } from '@renderer/shared/renderPage';

renderPage('consent', null);
