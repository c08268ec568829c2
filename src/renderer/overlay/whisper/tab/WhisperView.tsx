/*
 * Lays out the whisper tab: the live control and session list in the left column, and either one
 * session or the settings in the main area. The selected id belongs to the parent, while this view
 * remembers which session the settings are covering. From these two it works out what to show: an
 * uncovered selection gives the session pane, a covered one gives the settings with a way back,
 * and no selection gives an introduction above the settings.
 */
import { TextButton } from '@renderer/shared/controls/TextButton';
import { ArrowLeftIcon } from '@renderer/shared/icons';
import { useState } from 'react';
import { AppVersion, ControlCenterColumn } from '../../controlCenter/frame/ControlCenterColumn';
import { DetailTopBar } from '../../controlCenter/frame/DetailTopBar';
import type { WhisperViewProps } from '../../controlCenter/viewProps';
import { LiveControl } from './LiveControl';
import { SessionList } from './SessionList';
import { WhisperSessionPane } from './WhisperSessionPane';
import { WhisperSettingsPane } from './WhisperSettingsPane';

/**
 * The onOpenSettings from the props goes to the column alone; the session pane's gear sets the
 * cover here instead. The key on the session pane gives each session a fresh mount, so the loaded
 * detail of the previous one can't show under a new heading.
 */
export function WhisperView(props: WhisperViewProps) {
  const { companionState, tabs, dragHandle, selectedSessionId, onSelectSession, onOpenSettings } = props;
  const { whisper, appVersion } = companionState;
  // By id, so that a route to another session shows that session and not the settings.
  const [coveredSessionId, setCoveredSessionId] = useState<string | null>(null);
  // An id that is null or no longer in the history finds nothing, and the view falls back to the
  // introduction and settings.
  const selected = whisper.history.find(({ id }) => id === selectedSessionId);
  // With "a" selected and "a" covered, shown is undefined and the settings appear. If the
  // selection then moves to "b", the ids differ and "b" is shown, with no need to clear the cover
  // first.
  const shown = selected?.id === coveredSessionId ? undefined : selected;

  // Clearing the cover matters when the picked session is the one being covered: its id is
  // selected already, so onSelectSession alone would change nothing and the settings would stay.
  function showSession(sessionId: string) {
    setCoveredSessionId(null);
    onSelectSession(sessionId);
  }

  return (
    <>
      <ControlCenterColumn
        dragHandle={dragHandle}
        tabs={tabs}
        onOpenSettings={onOpenSettings}
        footerLeading={<AppVersion version={appVersion} />}
      >
        <LiveControl whisper={whisper} />
        <SessionList history={whisper.history} shownId={shown?.id} onSelect={showSession} />
      </ControlCenterColumn>
      <main className="relative flex min-w-0 flex-1 flex-col">
        {shown ? (
          <WhisperSessionPane
            key={shown.id}
            summary={shown}
            dragHandle={dragHandle}
            onOpenSettings={() => setCoveredSessionId(shown.id)}
            onDeleted={() => onSelectSession(null)}
          />
        ) : (
          <>
            <DetailTopBar dragHandle={dragHandle}>
              {selected && (
                <TextButton className="flex max-w-full items-center gap-2" onClick={() => showSession(selected.id)}>
                  <ArrowLeftIcon />
                  <span className="truncate">Back to {selected.title}</span>
                </TextButton>
              )}
            </DetailTopBar>
            <div className="flex min-h-0 flex-1 flex-col gap-6 overflow-y-auto px-7 pb-7">
              {!selected && <WhisperIntro />}
              <WhisperSettingsPane whisper={whisper} />
            </div>
          </>
        )}
      </main>
    </>
  );
}

/**
 * Shown when no session is selected. It stays away when the settings cover a session, where the
 * way back takes its place.
 */
function WhisperIntro() {
  return (
    <header>
      <h1 className="font-semibold text-[26px] leading-8 tracking-tight">Whisper</h1>
      <p className="mt-1.5 text-[14px] text-pavu-text-secondary leading-[21px]">
        Help in the moment, on a call. Pavu listens to both sides, stays silent, and whispers answers as text into a
        small panel nobody on the call can see. Ask with a hotkey, a pill or a typed question; when it ends, a short
        write-up is kept here.
      </p>
    </header>
  );
}
