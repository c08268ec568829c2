/*
 * Shows either a saved key by its last four characters or a form for entering one. Which of the
 * two appears depends on `status` from outside and on a local flag set by Replace. A save goes
 * through the bridge and answers with a result, while removing a key is a plain action whose
 * effect shows once `status` changes.
 */
import { type ApiKeySaveResult, apiKeyProviderLabels } from '@common/brain/brainState';
import { type ApiKeyProvider, type ApiKeyStatus, apiKeyPrefixes } from '@common/shell/apiKeys';
import { type SyntheticEvent, useId, useState } from 'react';
import { Button } from '../controls/Button';
import { TextButton } from '../controls/TextButton';
import { adoptLostFocus } from '../dom/focus';
import { CheckIcon } from '../icons';
import { sendAction } from '../pavuBridge';

const unexplainedProblem = "Couldn't save the key.";

/** The user's own key for one provider. Give it the provider as its `key` where that can change. */
export function ApiKeyField({ provider, status }: { provider: ApiKeyProvider; status: ApiKeyStatus }) {
  const [isReplacing, setIsReplacing] = useState(false);
  // A key that was never set gives the form with `isReplacing` false. After a first save the form
  // therefore stays until `status.isSet` turns true.
  if (!status.isSet || isReplacing) {
    return <KeyEntry provider={provider} isReplacing={isReplacing} onDone={() => setIsReplacing(false)} />;
  }

  const label = apiKeyProviderLabels[provider];
  return (
    <div className="flex h-9 items-center gap-3">
      <span className="grid size-5 place-items-center rounded-full bg-pavu-success/15 text-pavu-success">
        <CheckIcon size={11} />
      </span>
      <p className="min-w-0 flex-1 truncate text-left text-[13px]">
        {label} key <span className="font-mono text-pavu-text-secondary">••••{status.lastFour}</span>
      </p>
      <TextButton aria-label={`Replace the ${label} key`} onClick={() => setIsReplacing(true)}>
        Replace
      </TextButton>
      <TextButton aria-label={`Remove the ${label} key`} onClick={() => sendAction({ type: 'clearApiKey', provider })}>
        Remove
      </TextButton>
    </div>
  );
}

interface KeyEntryProps {
  provider: ApiKeyProvider;
  /**
   * Adds the Cancel button and the focus handling. A first key has neither, since there is no
   * saved key to go back to.
   */
  isReplacing: boolean;
  onDone(): void;
}

function KeyEntry({ provider, isReplacing, onDone }: KeyEntryProps) {
  const [typedKey, setTypedKey] = useState('');
  const [isChecking, setIsChecking] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const problemId = useId();
  const name = `${apiKeyProviderLabels[provider]} API key`;
  // Spaces alone don't count as a key, and nothing can be saved while a check is under way.
  const canSave = typedKey.trim() !== '' && !isChecking;

  async function save(event: SyntheticEvent): Promise<void> {
    event.preventDefault();
    // Repeats the rule of the button's disabled state, so that no second save starts beside a
    // running one, however the form is submitted.
    if (!canSave) return;
    setIsChecking(true);
    setProblem(null);
    const { isSaved, message } = await saveApiKey(provider, typedKey);
    setIsChecking(false);
    // On failure the typed key stays in the field to be corrected, and `onDone` isn't called, so a
    // replacement stays open.
    if (!isSaved) return setProblem(message ?? unexplainedProblem);
    // The form can outlive a successful save while `status` catches up, so the key is cleared here
    // and not left to unmounting.
    setTypedKey('');
    onDone();
  }

  return (
    <form onSubmit={save}>
      <div className="flex items-center gap-2.5">
        <input
          type="password"
          ref={isReplacing ? adoptLostFocus : undefined}
          aria-label={name}
          aria-invalid={problem !== null}
          aria-describedby={problem ? problemId : undefined}
          placeholder={`${name} (${apiKeyPrefixes[provider]}…)`}
          autoComplete="off"
          spellCheck={false}
          value={typedKey}
          onChange={({ target }) => {
            setTypedKey(target.value);
            // The complaint was about the former text, so any edit withdraws it and the field's
            // invalid mark.
            setProblem(null);
          }}
          className="text-field flex-1 font-mono placeholder:font-sans"
        />
        <Button type="submit" disabled={!canSave}>
          {isChecking ? 'Checking…' : 'Save'}
        </Button>
        {isReplacing && <TextButton onClick={onDone}>Cancel</TextButton>}
      </div>
      {problem && (
        <p id={problemId} role="alert" className="mt-2 text-left text-[12px] text-pavu-danger">
          {problem}
        </p>
      )}
    </form>
  );
}

/**
 * Turns a rejected call into an ordinary unsaved result. `save` has no catch of its own, and a
 * rejection there would leave the form at "Checking…". The null message makes `save` show its
 * general text.
 */
async function saveApiKey(provider: ApiKeyProvider, key: string): Promise<ApiKeySaveResult> {
  try {
    return await pavu.saveApiKey(provider, key);
  } catch (error) {
    console.warn('⚠️ Saving the key failed:', error);
    return { isSaved: false, message: null };
  }
}
