import type { AgentSettings } from '@common/sparks/agentSettings';
import { desktop } from '@platform/desktop';
import { firstSentenceOf, notificationCopyFor } from '../naming/notificationCopy';
import { roleForRecord } from '../naming/sparkRole';
import type { AgentSettlement } from '../run/backgroundAgentHost';
import type { AgentRecord } from '../store/agentRecord';
import type { AgentManagerHost } from './agentManagerHost';
import { playChime } from './chime';

/** By notification, voice or chime, as the user has chosen. */
export function tellUser(
  host: AgentManagerHost,
  settings: AgentSettings,
  record: AgentRecord,
  settlement: AgentSettlement,
): void {
  const { id: agentId, task } = record;
  const role = roleForRecord(record);
  const notify = (title: string, body: string) =>
    desktop().notifications.show({
      title,
      body,
      isSilent: true,
      onClick: () => host.openControlCenter({ view: 'agents', agentId }),
    });

  switch (settlement.status) {
    case 'done': {
      const { title, body } = notificationCopyFor('done', role, task, firstSentenceOf(settlement.summary));
      if (settings.notifyOnDone) notify(title, body ?? 'Open it to see what it made.');
      if (settings.speakSummaries) host.announceSpark(agentId, 'done');
      else playChime();
      break;
    }
    case 'needs_you': {
      const { title } = notificationCopyFor('needs-you', role, task);
      if (settings.notifyOnNeedsYou)
        notify(title, firstSentenceOf(settlement.question) || 'It has a question for you.');
      if (settings.speakSummaries) host.announceSpark(agentId, 'question');
      break;
    }
    case 'failed': {
      const { title } = notificationCopyFor('failed', role, task);
      if (settings.notifyOnDone) notify(title, settlement.detail || 'Open it to see what happened.');
      break;
    }
    case 'stopped':
      break;
  }
}
