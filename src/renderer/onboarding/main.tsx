/*
 * Hands the onboarding app to the page renderer and loads the illustrations' styles.
 */
import { renderPage } from '@renderer/shared/page/renderPage';
import { OnboardingApp } from './OnboardingApp';
import './abilities/illustrations.css';

renderPage('onboarding', <OnboardingApp />);
