/*
 * Draws an integration's initials on a small gradient tile, hidden from screen readers, so the
 * name has to be given in text beside it.
 */
import type { IntegrationEntry, IntegrationId } from '@common/integrations/integrationCatalog';

/**
 * Each value is a list of colour stops pasted into `linear-gradient`, so it needs at least two.
 * The `Record` type makes a new integration id a compile error until it has colours here.
 */
const appTiles: Record<IntegrationId, string> = {
  gmail: '#EA4335, #C5221F',
  'google-calendar': '#4285F4, #1A5FD0',
  'google-drive': '#34A853, #FBBC04',
  'google-docs': '#4F8DF7, #2A64D6',
  'google-sheets': '#23A566, #188038',
  'google-meet': '#00897B, #34A853',
  slack: '#611F69, #4A154B',
  notion: '#3a3a3a, #191919',
  linear: '#7C83F5, #5E6AD2',
  github: '#3d444d, #1f2328',
  outlook: '#28A8EA, #0364B8',
  zoom: '#4A8CFF, #0B5CFF',
  whatsapp: '#25D366, #128C7E',
  instagram: '#FEDA75, #D62976, #4F5BD5',
};

export function AppTile({ entry: { id, initials } }: { entry: IntegrationEntry }) {
  return (
    <span
      aria-hidden
      className="grid size-9 shrink-0 place-items-center rounded-[10px] font-bold text-[13px] text-white shadow-[inset_0_1px_0_rgb(255_255_255/0.25)]"
      style={{ backgroundImage: `linear-gradient(135deg, ${appTiles[id]})` }}
    >
      {initials}
    </span>
  );
}
