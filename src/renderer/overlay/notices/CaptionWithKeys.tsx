/*
 * Cuts a caption at each spoken name of the shortcut and draws the platform's key caps there.
 */
import { pushToTalkKeysFor, spokenShortcutPattern } from '@common/companion/pushToTalkKeys';
import { useCompanionState } from '@renderer/shared/companionStore';

/** The text, with the push-to-talk shortcut shown as key caps wherever it is named. */
export function CaptionWithKeys({ text }: { text: string }) {
  // Relies on the pattern having one capture group: split then puts each match between two plain
  // pieces, so matches land on odd indexes, even when the text starts with one.
  return text
    .split(spokenShortcutPattern)
    .map((piece, index) => (index % 2 === 1 ? <ShortcutCaps key={index} phrase={piece} /> : piece));
}

function ShortcutCaps({ phrase }: { phrase: string }) {
  // The Mac's caps stand in until the platform is known.
  const platform = useCompanionState((state) => state.platform) ?? 'darwin';
  return (
    <span role="img" aria-label={phrase} className="mx-0.5 inline-flex gap-1 align-[1px]">
      {pushToTalkKeysFor(platform).caps.map((cap) => (
        <kbd
          key={cap}
          className="inline-grid h-5 min-w-5.5 place-items-center rounded-[5px] border border-white/20 bg-linear-to-b from-white/20 to-white/8 px-1.5 font-sans text-xs leading-none font-semibold text-white shadow-[0_1.5px_0_rgb(0_0_0/0.55)]"
        >
          {cap}
        </kbd>
      ))}
    </span>
  );
}
