/*
 * Serves the demo's Desk over HTTP: its overview and pictures, the starting and stopping of work,
 * decisions on approvals, and the history of finished tasks and files. Handlers get the user's
 * CloudDesk through deskOf and change it directly. Work that a request starts runs on after the
 * reply, and later overviews show the state it has reached.
 */
import { deskDecisions } from '@common/desk/deskApproval';
import type { DeskOverview } from '@common/desk/deskState';
import { type DeskTask, isOpenTask } from '@common/desk/deskTask';
import { dayMs } from '@common/durations';
import { z } from 'zod';
import { notFound, Refusal, readBody, readQuery, reply } from '../frame/replies';
import type { CloudContext, CloudFrame, RouteGroup } from '../frame/routeGroup';
import { cloudPlaces } from '../places/cloudPlaces';
import { type CloudDesk, cloudDesk, endTask, queueTask } from './cloudDesk';
import { DeskWork } from './deskWork';
import { addRelayRoutes } from './relay';
import { sampleRecipes } from './sampleDesk';
import { scriptFor, watchCheck } from './sampleJobs';
import { pageAsJPEG, type WebPage } from './webPage';

const recentMs = 5 * dayMs;
const pageLength = 20;

const newTask = z.strictObject({
  text: z.string().min(1).max(4000),
  placeId: z.string().optional(),
  followUpOf: z.string().optional(),
});
const decision = z.strictObject({
  decision: z.enum(deskDecisions),
  answers: z.record(z.string(), z.array(z.string()).min(1)).optional(),
});
const listQuery = z.strictObject({
  q: z.string().min(1).optional(),
  before: z.string().min(1).optional(),
  filter: z.enum(['files', 'failed']).optional(),
});

type DeskOf = (context: CloudContext) => CloudDesk;

/** Only the real service has computers to lend, so outside the demo there is no Desk. */
export const deskRoutes: RouteGroup = (frame) => {
  if (frame.way !== 'demo') return;
  const deskOf: DeskOf = (context) => frame.store.of(cloudDesk, context.var.user.id);
  addOverviewRoutes(frame, deskOf);
  addWorkRoutes(frame, deskOf);
  addHistoryRoutes(frame, deskOf);
  addRelayRoutes(frame, deskOf);
};

function addOverviewRoutes({ api }: CloudFrame, deskOf: DeskOf): void {
  api.get('/me/desk', (context) => reply(overviewOf(deskOf(context))));
  api.get('/me/desk/screen', (context) => pictureOf(deskOf(context).page));
  api.get('/me/desk/approvals/:id/screenshot', (context) =>
    pictureOf(withId(deskOf(context).approvals, context, 'Approval').page),
  );
  api.delete('/me/desk/sites/:domain?', (context) => {
    const desk = deskOf(context);
    const domain = context.req.param('domain');
    // Without a domain this covers all sites, and having none is fine; a named domain has to match
    // one.
    const sites = desk.sites.filter((site) => domain === undefined || site.domain === domain);
    if (domain !== undefined && sites.length === 0) throw notFound('Site');
    // Sites are only marked here. They disappear in overviewOf once the computer is online, so a
    // sleeping Desk keeps listing them with their mark.
    for (const site of sites) site.isForgetting = true;
    return reply();
  });
}

function addWorkRoutes({ api, store, closing }: CloudFrame, deskOf: DeskOf): void {
  api.post('/me/desk/tasks', async (context) => {
    const desk = deskOf(context);
    const { text, placeId, followUpOf } = await readBody(context, newTask);
    if (followUpOf && !desk.tasks.some(({ id }) => id === followUpOf)) throw notFound('Task');
    const task = queueTask(desk, { text, placeId });
    // Not awaited, so the reply goes out without waiting for the work to finish.
    void DeskWork.run(desk, task, scriptFor(text), closing);
    return reply(task);
  });

  api.post('/me/desk/tasks/:id/stop', (context) => {
    const desk = deskOf(context);
    const task = withId(desk.tasks, context, 'Task');
    // A task that has already ended keeps its status and summary, and a late or repeated stop
    // still succeeds.
    if (isOpenTask(task)) endTask(desk, task, 'cancelled', 'You stopped it.');
    return reply();
  });

  api.post('/me/desk/approvals/:id', async (context) => {
    const desk = deskOf(context);
    const given = await readBody(context, decision);
    const approval = withId(desk.approvals, context, 'Approval');
    // The schema admits any decision a Desk knows; this narrows them to the choices of this
    // approval.
    if (!approval.allowedDecisions.includes(given.decision)) {
      throw new Refusal(400, 'DECISION_NOT_ALLOWED', "That isn't one of the choices");
    }
    // Nothing is awaited between the lookup and this removal, so of two decisions on one approval
    // the second finds nothing and settle runs once.
    desk.approvals = desk.approvals.filter((other) => other !== approval);
    approval.settle(given);
    return reply();
  });

  api.post('/me/desk/watches/:id/check', (context) => {
    const desk = deskOf(context);
    const thingId = context.req.param('id');
    const { places } = store.of(cloudPlaces, context.var.user.id);
    const place = places.find(({ things }) => things.some(({ id }) => id === thingId));
    const watch = place?.things.find(({ id }) => id === thingId);
    // An unknown id leaves watch undefined, which fails here just as a thing of another kind does.
    if (watch?.kind !== 'watch') throw notFound('Watch');
    // A repeated request gets the open check back instead of starting a second one.
    const underWay = desk.tasks.find((task) => task.thingId === thingId && isOpenTask(task));
    if (underWay) return reply({ task: underWay });
    const text = `Check ${watch.title}: ${watch.body.condition}`;
    const task = queueTask(desk, { kind: 'watch', text, thingId, placeId: place?.id });
    void DeskWork.run(desk, task, watchCheck(watch.body), closing);
    return reply({ task });
  });
}

function addHistoryRoutes({ api }: CloudFrame, deskOf: DeskOf): void {
  const finishedOf = (context: CloudContext) => deskOf(context).tasks.filter((task) => !isOpenTask(task));
  // Files come in the order of their tasks, and each takes its task along.
  const filesOf = (context: CloudContext) =>
    finishedOf(context).flatMap((task) => task.files.map((file) => ({ ...file, task })));

  api.get('/me/desk/history', (context) => {
    const { q, before, filter } = readQuery(context, listQuery);
    // A null summary joins as an empty line. The failed filter keeps every finished task whose
    // status isn't 'done', so cancelled ones are found too.
    const found = finishedOf(context)
      .filter((task) => mentions([task.text, task.summary, ...task.files.map(({ path }) => path)].join('\n'), q))
      .filter((task) => (filter === 'files' ? task.files.length > 0 : !filter || task.status !== 'done'));
    return reply(pageOf(found, before));
  });

  api.get('/me/desk/files', (context) => {
    const { q, before } = readQuery(context, listQuery);
    const found = filesOf(context).filter(({ path }) => mentions(path, q));
    return reply(pageOf(found, before));
  });

  api.get('/me/desk/files/:id', (context) => {
    // The search covers finished tasks, so a file of an open task isn't found yet.
    const { id, mime } = withId(filesOf(context), context, 'File');
    return new Response(deskOf(context).contents.get(id), { headers: { 'content-type': mime } });
  });
}

function overviewOf(desk: CloudDesk): DeskOverview {
  // A task without an end time is listed however old it is. Finished ones drop out after five days
  // and remain in the history.
  const isRecent = ({ finishedAt }: DeskTask) => !finishedAt || Date.now() - Date.parse(finishedAt) < recentMs;
  // An awake Desk clears the cookies at once.
  if (desk.computer?.isOnline) desk.sites = desk.sites.filter(({ isForgetting }) => !isForgetting);
  return {
    desk: desk.computer,
    tasks: desk.tasks.filter(isRecent),
    approvals: desk.approvals.map(({ page, settle, ...approval }) => approval),
    sites: desk.sites,
    recipes: sampleRecipes,
  };
}

async function pictureOf(page: WebPage | null): Promise<Response> {
  if (!page) throw notFound('Picture');
  return new Response(await pageAsJPEG(page), { headers: { 'content-type': 'image/jpeg' } });
}

function withId<Item extends { id: string }>(items: Item[], context: CloudContext, what: string): Item {
  const item = items.find(({ id }) => id === context.req.param('id'));
  if (!item) throw notFound(what);
  return item;
}

function mentions(text: string, words = ''): boolean {
  // A missing query becomes the empty string, which every text includes, so nothing is filtered
  // out.
  return text.toLowerCase().includes(words.toLowerCase());
}

function pageOf<Item extends { id: string }>(all: Item[], before: string | undefined) {
  // The cursor is the id of the last item already sent: found at index 19, it makes the page start
  // at 20. With no cursor, or one that matches nothing, -1 + 1 gives the first page.
  const start = all.findIndex(({ id }) => id === before) + 1;
  const items = all.slice(start, start + pageLength);
  // Of 45 items, the page from 20 ends at 39 and has a cursor, since 40 is below 45; the page from
  // 40 holds five and returns null. Exactly 20 items also give null, so no empty page follows.
  return { items, nextCursor: start + pageLength < all.length ? items.at(-1)?.id : null };
}
