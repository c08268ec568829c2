/*
 * Turns the result of a finished spark into a card program and has the toolkit draw it over the
 * screen. The source is read before the overlay appears, so a spark without one leaves the screen
 * alone. After that come fresh captures and spare engines, and a failure in these or in the
 * drawing is logged and given as false.
 */
import { errorMessage } from '@common/errors';
import { displayKeyFor } from '@common/geometry/displayKey';
import { loadSpareEngines } from '@main/drawing/sandbox/spareEngines';
import { accountService } from '@main/shell/cloud/accountService';
import { buildSparkCardProgram } from '@main/sparks/card/sparkCardProgram';
import { readSparkCardSource } from '@main/sparks/card/sparkCardSource';
import type { CompanionParts } from '../companionParts';

type ResultCardParts = CompanionParts<'store' | 'agentManager' | 'overlay' | 'screenContext' | 'toolkit'>;

/** Puts a finished spark's result on the screen, where it stays until it is closed. Gives whether it is up. */
export async function showSparkResultCard(parts: ResultCardParts, agentId: string): Promise<boolean> {
  const { store, agentManager, overlay, screenContext, toolkit } = parts;
  const briefing = agentManager.reader.getSparkBriefing(agentId);
  if (briefing?.status !== 'done' || !store.getState().allPermissionsGranted) return false;
  // Taken before the first await, so that it stands for the user who was there at the start.
  const isSameUser = accountService.noteUser();
  const source = await readSparkCardSource(briefing);
  if (!source) return false;

  overlay.showForInteraction();
  try {
    const captures = await screenContext.refreshScreenCaptures();
    // Several sparks that are told together use up the engines that are kept waiting.
    await loadSpareEngines();
    // The account may have changed during the waits above, and one user's result must not appear
    // for another.
    if (!isSameUser()) return false;
    const program = buildSparkCardProgram(source);
    // A display counts as attached when one of the captures just taken has the same key.
    const isAttached = (key: string) => captures.some(({ displayBounds }) => displayKeyFor(displayBounds) === key);
    const { isShown, notes } = toolkit.drawing.showCard({ program, screen: toolkit.drawingScreen(), isAttached });
    if (notes.length > 0) console.log(`🗂️ Spark card notes: ${notes.join('; ')}`);
    if (isShown) console.log(`🗂️ Spark ${agentId} result card is up`);
    return isShown;
  } catch (error) {
    console.warn(`⚠️ Couldn't show the spark's result card: ${errorMessage(error)}`);
    return false;
  }
}
