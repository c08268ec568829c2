import { renderPage } from '@renderer/shared/renderPage';

renderPage('onboarding', null);
