import { renderPage } from '@renderer/shared/renderPage';
import { ConsentCard } from './ConsentCard';

renderPage('consent', <ConsentCard />);
