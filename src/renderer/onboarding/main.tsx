import { renderPage } from '@renderer/shared/renderPage';
import { OnboardingApp } from './OnboardingApp';
import './abilities/illustrations.css';

renderPage('onboarding', <OnboardingApp />);
