/**
 * Does what a person does in the browser: opens the sign-in page and continues as its first user, or as `userId`.
 * A website that knows its visitor already redirects at once, and there is nothing to press.
 */
export async function approveSignIn(signInURL: string, userId?: string): Promise<void> {
  const page = await fetch(signInURL);
  const offeredUserId = (await page.text()).match(/name="userId" value="([^"]+)"/)?.[1];
  const body = offeredUserId && new URLSearchParams({ userId: userId ?? offeredUserId });
  const lastPage = body ? await fetch(signInURL, { method: 'POST', body }) : page;
  if (!lastPage.ok) throw new Error(`The sign-in page answered ${lastPage.status}`);
}
