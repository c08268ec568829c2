import { renderPage } from '@renderer/shared/renderPage';

renderPage('overlay', null);
