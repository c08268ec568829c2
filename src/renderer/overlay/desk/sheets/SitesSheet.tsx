/*
 * Shows where the Desk is signed in and offers the ways to sign in elsewhere: a typed address, a
 * task that is held up, or a recipe. All three end in `onTakeOver`, with a recipe id when one is
 * known. The lists are worked out from the props at each render; the only state is the last
 * problem from forgetting a site and the text in the address field.
 */
import { type DeskSite, type SignInRecipe, signedInDomains } from '@common/desk/deskState';
import type { DeskTask } from '@common/desk/deskTask';
import { firstLine } from '@common/text';
import { Button } from '@renderer/shared/controls/Button';
import { type SubmitEvent, useState } from 'react';
import { tasksNeedingSignIn } from '../deskStanding';
import { FinePrint, ProblemLine, Sheet, SheetBody, SheetHeader, SheetHeading } from './Sheet';
import { SignedInSites } from './SignedInSites';
import { SiteRow, SiteSection } from './SiteRow';

const guideLine = 'Pavu walks you through it: you type each thing it asks for here';
const suspectGuideLine = 'Pavu walks you through it; it has been failing lately, so the page stays in view';

interface SitesSheetProps {
  sites: DeskSite[];
  recipes: SignInRecipe[];
  /** The jobs among which to look for a missing sign-in. */
  waitingTasks: DeskTask[];
  onTakeOver(site: string, recipeId?: string): void;
  onClose(): void;
}

export function SitesSheet({ sites, recipes, waitingTasks, onTakeOver, onClose }: SitesSheetProps) {
  const [problem, setProblem] = useState<string | null>(null);
  // Each of these carries a `signInSite`, the site whose missing login holds the task up.
  const blockedTasks = tasksNeedingSignIn(waitingTasks, sites);
  // A recipe is offered only while its exact domain is not among the signed-in ones, so its row
  // goes away once the sign-in is known.
  const quickSignIns = recipes.filter(({ domain }) => !signedInDomains({ sites }).includes(domain));
  // Matches the domain itself or a subdomain. For the domain `example.com`, `shop.example.com`
  // matches, but `myexample.com` does not, because the dot is part of the suffix. The first match
  // in the list wins.
  const recipeFor = (site: string) => recipes.find(({ domain }) => site === domain || site.endsWith(`.${domain}`));

  async function forget(domain: string | null): Promise<void> {
    // Null asks for every site to be forgotten. A refusal comes back as a result with `ok` false,
    // and its error is shown above the scrolling body, where it stays in view.
    const result = await pavu.forgetDeskSite(domain);
    if (!result.ok) setProblem(result.error);
  }

  // Without a recipe id the take-over starts unguided; a waiting task gets one only if `recipeFor`
  // finds a match.
  const signInButton = (site: string, recipeId: string | undefined) => (
    <Button variant="secondary" size="sm" onClick={() => onTakeOver(site, recipeId)}>
      Sign in
    </Button>
  );

  return (
    <Sheet label="Signed in">
      <SheetHeader onClose={onClose}>
        <SheetHeading subline="Sites your Desk can use as you. The sessions stay in its own browser.">
          Signed in
        </SheetHeading>
      </SheetHeader>
      <div className="px-5 pb-2 empty:hidden">
        <ProblemLine problem={problem} />
      </div>
      <SheetBody className="space-y-4">
        <SiteField onOpen={onTakeOver} />
        {blockedTasks.length > 0 && (
          <SiteSection caption={<span className="text-pavu-amber">Waiting on you</span>}>
            {blockedTasks.map(({ id, text, signInSite }) => (
              <SiteRow key={id} title={firstLine(text)} detail={`Needs you signed in to ${signInSite}`}>
                {signInButton(signInSite, recipeFor(signInSite)?.id)}
              </SiteRow>
            ))}
          </SiteSection>
        )}
        {quickSignIns.length > 0 && (
          <SiteSection caption="Quick sign-in">
            {quickSignIns.map(({ id, name, domain, state }) => (
              <SiteRow key={id} title={name} detail={state === 'suspect' ? suspectGuideLine : guideLine}>
                {signInButton(domain, id)}
              </SiteRow>
            ))}
          </SiteSection>
        )}
        <SignedInSites sites={sites} onForget={forget} />
        <FinePrint>
          On a signed-in site, Pavu’s Desk asks before the first buy, order, send, post or delete of every task, and
          before using a site a task wasn’t about. Forgetting clears the site’s cookies on the Desk.
        </FinePrint>
      </SheetBody>
    </Sheet>
  );
}

/**
 * Passes on the site alone, so a typed address starts without a recipe even where one exists for
 * that domain.
 */
function SiteField({ onOpen }: { onOpen(site: string): void }) {
  const [typed, setTyped] = useState('');
  // Trimmed once for both uses: a field of blanks disables the button and is also stopped in
  // `open`.
  const site = typed.trim();

  function open(event: SubmitEvent): void {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    if (site) onOpen(site);
  }

  return (
    <form onSubmit={open} className="space-y-2 pt-0.5">
      <div className="flex gap-2">
        <input
          aria-label="Site"
          placeholder="Sign in to a site… shop.example.com"
          spellCheck={false}
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
          className="text-field flex-1"
        />
        <Button type="submit" disabled={!site}>
          Open
        </Button>
      </div>
      <FinePrint>You take over the Desk’s browser and sign in yourself. Pavu never sees what you type.</FinePrint>
    </form>
  );
}
