/*
 * Starts the error reporting and the companion state sync, then mounts the given content with
 * React in the element whose id is `root`.
 */
import type { PageName } from '@common/pages/pageName';
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { startCompanionStateSync } from '../companionStore';
import { startErrorReporting } from './errorReporting';
import './theme.css';

/** The start-up of every page that is seen. */
export function renderPage(pageName: Exclude<PageName, 'audio'>, content: ReactNode): void {
  // Comes first so that errors thrown by the later steps, a missing root included, find the
  // listeners in place.
  startErrorReporting(pageName);
  startCompanionStateSync();
  const root = document.getElementById('root');
  if (!root) throw new Error(`The ${pageName} page has no root element.`);
  createRoot(root).render(content);
}
