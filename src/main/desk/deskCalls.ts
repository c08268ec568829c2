/*
 * Stands between the pages and the Desk: each argument arrives untyped and is checked before it
 * reaches the manager, the cloud requests or the file functions. Arguments that a call cannot do
 * without are refused with a message, while optional ones fall back to nothing. The checks run
 * inside placeCall or placeWrite, so a refusal reaches the page as a result with an error.
 */
import type { RequestName } from '@bridge/mainSide';
import { deskDecisions } from '@common/desk/deskApproval';
import { absentUnless, textCutTo, textIfAny } from '@common/fieldSchemas';
import { cloudId, type PageCalls, placeCall, placeWrite, requireArgument } from '@main/shell/pageCalls';
import { z } from 'zod';
import { readApprovalScreenshot, readFiles, readHistory, readScreen } from './deskApi';
import { previewDeskFile, saveDeskFile } from './deskFiles';
import type { DeskManager } from './deskManager';

const maximumJobLength = 4000;
const maximumSiteLength = 260;
const maximumRecipeIdLength = 40;
const maximumQueryValueLength = 300;

const filledText = z.string().min(1);
const trimmedText = z.string().trim().min(1);

/**
 * Trimmed before it is measured, so text of nothing but white space is refused rather than sent as
 * an empty job.
 */
const jobText = textCutTo(maximumJobLength, trimmedText);
/**
 * Only these two fields pass. A value that is not an object at all counts as no options, so the
 * job is still added.
 */
const jobOptions = z.object({ placeId: textIfAny, followUpOf: textIfAny }).catch({});
const answers = absentUnless(z.record(z.string(), z.array(z.string())));
const queryValue = absentUnless(textCutTo(maximumQueryValueLength, filledText));
/**
 * A bad query reads the list without filters instead of failing.
 */
const listQuery = z.object({ q: queryValue, before: queryValue, filter: queryValue }).catch({});
const liveSite = textCutTo(maximumSiteLength, trimmedText);
/**
 * A recipe id that cannot be read counts as no recipe, so the live session still starts.
 */
const recipeId = textCutTo(maximumRecipeIdLength, filledText).nullable().catch(null);
/**
 * Only the type is checked here; the loose object lets the other fields through to the live
 * session.
 */
const liveInput = z.looseObject({ type: z.string() });
/** Forgetting every site has to be asked for with `null`; it is never what a bad value falls back to. */
const siteToForget = cloudId.regex(/^[^\s/\\]+$/).nullable();

/** What the desk tab and the place sheet may ask for. */
export function deskCalls(desk: DeskManager): PageCalls<Extract<RequestName, `${string}Desk${string}`>> {
  // Shared by reading and saving, so both refuse a bad id with the same message.
  const fileId = (sent: unknown) => requireArgument(cloudId, sent, 'No file.');

  return {
    // Only true itself shows the Desk; a missing or odd value hides it.
    setDeskVisible: (_sender, isVisible) => desk.setVisible(isVisible === true),
    getDeskImage: (_sender, kind, id) =>
      placeCall(() => (kind === 'approval' && typeof id === 'string' ? readApprovalScreenshot(id) : readScreen())),
    addDeskTask: (_sender, text, options) =>
      placeCall(() => desk.addTask(requireArgument(jobText, text, 'Say what to do.'), jobOptions.parse(options))),
    decideDeskApproval: (_sender, id, decision, given) =>
      placeWrite(() =>
        desk.decide(
          requireArgument(cloudId, id, 'No decision.'),
          requireArgument(z.enum(deskDecisions), decision, 'No decision.'),
          answers.parse(given),
        ),
      ),
    stopDeskTask: (_sender, id) => placeWrite(() => desk.stop(requireArgument(cloudId, id, 'No task.'))),
    checkDeskWatch: (_sender, id) => placeCall(() => desk.checkWatch(requireArgument(cloudId, id, 'No watch.'))),
    forgetDeskSite: (_sender, domain) =>
      placeWrite(() => desk.forgetSite(requireArgument(siteToForget, domain, 'Which site?'))),

    getDeskHistory: (_sender, query) => placeCall(() => readHistory(listQuery.parse(query))),
    getDeskFiles: (_sender, query) => placeCall(() => readFiles(listQuery.parse(query))),
    readDeskFile: (_sender, id) => placeCall(() => previewDeskFile(fileId(id))),
    saveDeskFile: (sender, id, name) =>
      placeCall(() => saveDeskFile(fileId(id), typeof name === 'string' ? name : '', sender)),

    startDeskLive: (_sender, site, recipe, page) =>
      placeWrite(() =>
        desk.live.start(requireArgument(liveSite, site, 'Which site?'), recipeId.parse(recipe), page === true),
      ),
    // Without a clear yes or no about the sign-in, the live session is dismissed rather than ended
    // with a guessed answer.
    endDeskLive: (_sender, signedIn, trouble) =>
      typeof signedIn === 'boolean' ? desk.live.end(signedIn, trouble === true) : desk.live.dismiss(),
    sendDeskLiveInput(_sender, sent) {
      // Input has no reply to carry an error, so what cannot be read is dropped.
      const input = liveInput.safeParse(sent).data;
      if (input) desk.live.send(input);
    },
    getDeskLiveState: () => desk.live.currentState,
  };
}
