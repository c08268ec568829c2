import { renderPage } from '@renderer/shared/renderPage';

renderPage('permissionGuide', null);
