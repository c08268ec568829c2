import { renderPage } from '@renderer/shared/renderPage';
import { MemoryApp } from './MemoryApp';

renderPage('memory', <MemoryApp />);
