/*
 * Edits the model name used with one provider's key. The text is a local draft until the field
 * loses focus, when commit sends it; Enter just blurs the field, so both ways end in the same
 * commit.
 */
import { apiKeyProviderLabels } from '@common/brain/brainState';
import type { ApiKeyProvider } from '@common/shell/apiKeys';
import { isEnter } from '@renderer/shared/dom/inputEvents';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useState } from 'react';

interface ModelOverrideFieldProps {
  provider: ApiKeyProvider;
  override: string | null;
  recommendedModel: string;
}

export function ModelOverrideField({ provider, override, recommendedModel }: ModelOverrideFieldProps) {
  const [text, setText] = useState(override ?? '');
  // Remembers which override the draft was last filled from. When the prop differs, both states
  // are set during render, which React repeats before showing anything; updating this one ends the
  // loop. A new override from outside replaces the draft.
  const [followedOverride, setFollowedOverride] = useState(override);
  if (override !== followedOverride) {
    setFollowedOverride(override);
    setText(override ?? '');
  }

  function commit(): void {
    // Blank text becomes null, which clears the override and lets the placeholder show the
    // recommended model. Leaving the field unchanged sends nothing.
    const model = text.trim() || null;
    if (model !== override) sendAction({ type: 'setBrainModelOverride', provider, model });
  }

  return (
    <label className="mt-2.5 flex items-center gap-3 text-[12px] text-pavu-text-secondary">
      Model
      <input
        aria-label={`${apiKeyProviderLabels[provider]} model`}
        placeholder={`${recommendedModel} (recommended)`}
        spellCheck={false}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={(event) => isEnter(event) && event.currentTarget.blur()}
        onBlur={commit}
        className="text-field flex-1 font-mono placeholder:font-sans"
      />
    </label>
  );
}
