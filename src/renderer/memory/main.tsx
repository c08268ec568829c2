/*
 * Starts the memory page by handing its root component to the shared renderer.
 */
import { renderPage } from '@renderer/shared/page/renderPage';
import { MemoryApp } from './MemoryApp';

renderPage('memory', <MemoryApp />);
