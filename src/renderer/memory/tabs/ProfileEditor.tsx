/*
 * Lets the user edit the profile as one text and save it whole. The draft lives here from the
 * moment of mounting, and a refused save leaves it untouched with the reason below.
 */
import { maximumProfileLength } from '@common/memory/memoryRecords';
import { Button } from '@renderer/shared/controls/Button';
import { useState } from 'react';
import { formatDateTime } from '../memoryDates';

export function ProfileEditor({ profile, lastDreamAt }: { profile: string; lastDreamAt: number | null }) {
  // Read from the prop at mounting only. A changed profile gets in because the parent uses it as
  // the key, which mounts a new editor and discards the draft.
  const [markdown, setMarkdown] = useState(profile);
  const [failure, setFailure] = useState<string | null>(null);

  async function save(): Promise<void> {
    setFailure(null);
    // The draft goes out untrimmed. Emptying the text is a change like any other, so a stored
    // profile can be cleared this way.
    const result = await pavu.updateMemoryProfile(markdown);
    if (!result.ok) setFailure(result.error);
  }

  // The button compares the trimmed draft with the stored text: with 'Likes tea' stored, adding a
  // line break at the end does not enable it.
  return (
    <div className="flex h-full flex-col gap-3">
      <p className="leading-relaxed text-pavu-text-secondary">
        Pavu keeps this short note about you in mind every time you talk. It updates it while reflecting
        {lastDreamAt !== null && ` (last on ${formatDateTime(lastDreamAt)})`}, and you can edit it anytime.
      </p>
      <textarea
        aria-label="Profile"
        placeholder="Nothing yet. Pavu writes this after a few conversations, or you can describe yourself here."
        maxLength={maximumProfileLength}
        value={markdown}
        onChange={({ target }) => setMarkdown(target.value)}
        className="min-h-32 flex-1 resize-none rounded-2xl border border-pavu-border bg-white/3 p-4 leading-relaxed outline-none transition focus:border-pavu-periwinkle"
      />
      <div className="flex items-center justify-end gap-3">
        {failure && (
          <p role="alert" className="line-clamp-3 flex-1 text-[12.5px] wrap-anywhere text-pavu-danger">
            Not saved. {failure}
          </p>
        )}
        <Button disabled={markdown.trim() === profile} onClick={save}>
          Save profile
        </Button>
      </div>
    </div>
  );
}
