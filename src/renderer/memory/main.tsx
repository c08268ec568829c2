import { renderPage } from '@renderer/shared/renderPage';

renderPage('memory', null);
