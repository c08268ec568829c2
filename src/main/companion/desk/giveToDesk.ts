import { signedInDomains } from '@common/desk/deskState';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import type { CompanionParts } from '../companionParts';

const whatNext =
  'It works on its own, and you will bring up the result when it is done. ' +
  'If you already said something, end your turn now; otherwise say one short, casual line that your desk is on it. ' +
  "Don't do the job yourself.";

/** A place that can't be found is left out: the job matters more than where it is filed. */
export async function giveToDesk(
  { account, deskManager, placesManager }: CompanionParts<'account' | 'deskManager' | 'placesManager'>,
  { task, place }: { task: string; place: string | null },
): Promise<ToolResult> {
  if (!account.isSignedIn) return toolError('The Desk needs the user signed in to Pavu.');
  const placeId = place ? placesManager.find(place)?.id : undefined;
  try {
    const { id } = await deskManager.addTask(task, { placeId, fromVoice: true });
    const domains = signedInDomains(deskManager.currentState.overview);
    const sites = domains.length > 0 ? `; it's signed in on ${domains.join(', ')}` : '';
    return { text: `The Desk has it (${id})${sites}. ${whatNext}` };
  } catch (error) {
    return toolError(`The Desk couldn't take it: ${placeErrorText(error)}. Say so in a few words.`);
  }
}
