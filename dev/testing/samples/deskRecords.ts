/*
 * Builds desk records through the app's own schemas, so a field that a schema refuses throws here
 * and not later in the test.
 */
import { type DeskOverview, deskOverviewSchema } from '@common/desk/deskState';
import { type DeskTask, deskTaskSchema } from '@common/desk/deskTask';

/** A job whose id and text are both `name`. */
export function deskTask(name: string, status: string, fields: Partial<DeskTask> = {}): DeskTask {
  // `fields` comes last and can replace any default, even the id.
  return deskTaskSchema.parse({
    id: name,
    text: name,
    kind: 'job',
    status,
    createdAt: '2026-03-01T09:00:00Z',
    ...fields,
  });
}

export function deskOverview(fields: Partial<DeskOverview> = {}): DeskOverview {
  return deskOverviewSchema.parse({ tasks: [], ...fields });
}
