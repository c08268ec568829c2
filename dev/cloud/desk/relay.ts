/*
 * Lets a person take over the desk's browser through a socket. A POST checks the site and leaves a
 * request on the desk; the next socket picks it up and gets a `RelaySession`. The session turns
 * incoming messages into changes of a `SignInForm`, or guides the person field by field when a
 * recipe was asked for, and sends the page again when it differs. Ending with a sign-in adds the
 * site to `desk.sites`, which a task waiting in `needSignIn` polls.
 */
import { deskFrameSize } from '@common/desk/deskLive';
import { isOpenTask } from '@common/desk/deskTask';
import { tryParseJson } from '@common/json';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import { notFound, Refusal, readBody, reply } from '../frame/replies';
import type { CloudContext, CloudFrame } from '../frame/routeGroup';
import { liveSocket } from '../frame/sockets';
import { type CloudDesk, changeComputer } from './cloudDesk';
import { sampleRecipes } from './sampleDesk';
import { SignInForm } from './signInForm';
import { pageAsJPEG } from './webPage';

const sessionRequest = z.strictObject({
  site: z.string().min(1).max(260),
  recipe: z.string().optional(),
  page: z.literal(true).optional(),
});

const modifiers = z.int().min(0).max(15);
/**
 * Positions are fractions of the picture, so the client may show it at any size: x 0.5 is the
 * middle. `act` scales them to frame pixels.
 */
const position = { x: z.number().min(0).max(1), y: z.number().min(0).max(1), modifiers };
/**
 * The objects are strict: a message with an extra key or a value out of range fails to parse, gets
 * an error reply and is neither recorded nor acted on.
 */
const clientMessage = z.union([
  z.strictObject({
    type: z.literal('mouse'),
    kind: z.enum(['move', 'down', 'up']),
    ...position,
    button: z.enum(['left', 'middle', 'right']),
    clicks: z.int().min(0).max(3),
  }),
  z.strictObject({ type: z.literal('mouse'), kind: z.literal('wheel'), ...position, deltaX: z.int(), deltaY: z.int() }),
  z.strictObject({
    type: z.literal('key'),
    kind: z.enum(['down', 'up']),
    key: z.string(),
    code: z.string(),
    text: z.string().optional(),
    modifiers,
  }),
  z.strictObject({ type: z.literal('text'), text: z.string().min(1).max(4000) }),
  z.strictObject({ type: z.literal('navigate'), url: z.string().min(1) }),
  z.strictObject({ type: z.literal('value'), text: z.string().min(1).max(512), submit: z.boolean() }),
  z.strictObject({ type: z.literal('report'), screenshot: z.boolean() }),
  z.strictObject({ type: z.literal('end'), signedIn: z.boolean().nullable(), trouble: z.literal(true).optional() }),
  z.strictObject({ type: z.literal('pong') }),
]);
type ClientMessage = z.infer<typeof clientMessage>;

export function addRelayRoutes({ api }: CloudFrame, deskOf: (context: CloudContext) => CloudDesk): void {
  api.post('/me/desk/live', async (context) => {
    const desk = deskOf(context);
    const asked = await readBody(context, sessionRequest);
    const site = URL.parse(withScheme(asked.site))?.hostname.replace(/^www\./, '');
    // The name needs a dot, so "localhost" is refused as well as an unreadable address.
    if (!site?.includes('.')) throw new Refusal(400, 'BAD_SITE', "That doesn't look like a site.");
    const recipe = sampleRecipes.find(({ id }) => id === asked.recipe);
    if (asked.recipe && !recipe) throw notFound('Recipe');
    // There is one slot for each desk, so a second POST replaces a request that no socket has
    // picked up yet.
    desk.liveRequest = { site, recipeId: recipe?.id ?? null, page: asked.page === true };
    const deskStatus = desk.computer?.isOnline ? 'awake' : 'waking';
    return reply({ site, recipe: recipe && { id: recipe.id, name: recipe.name }, deskStatus });
  });

  api.get(
    '/me/desk/live',
    liveSocket('pavu-desk-live', (socket, context) => {
      const desk = deskOf(context);
      const request = desk.liveRequest;
      // Cleared before the session opens, so one request serves one socket. Another socket needs a
      // new POST first, or it gets the error below.
      desk.liveRequest = null;
      if (request) new RelaySession(socket, desk, request).open();
      else socket.send(JSON.stringify({ type: 'error', message: 'No take-over was asked for.' }));
    }),
  );
}

/** One take-over: it works the form with what comes in, and sends a picture after each change. */
class RelaySession {
  private readonly form: SignInForm;
  /**
   * The JSON of the page last sent, which `show` compares with to skip repeats.
   */
  private shownPage = '';
  /**
   * The tail of the chain of pictures; each new one waits for those before it.
   */
  private pictures = Promise.resolve();

  constructor(
    private readonly socket: WebSocket,
    private readonly desk: CloudDesk,
    private readonly request: NonNullable<CloudDesk['liveRequest']>,
  ) {
    this.form = new SignInForm(`https://${request.site}/sign-in`);
  }

  open(): void {
    const isDeskOnline = this.desk.computer?.isOnline === true;
    this.send({ type: 'waiting', isDeskOnline });
    // A desk that is offline takes one step to wake. The timer is dropped on close, so `join`
    // doesn't run for a socket that has gone.
    const joining = setTimeout(() => this.join(), isDeskOnline ? 0 : this.desk.stepMs);
    this.socket.on('close', () => clearTimeout(joining));
    this.socket.on('message', (data) => {
      const message = clientMessage.safeParse(tryParseJson(String(data))).data;
      if (!message) return this.send({ type: 'error', message: "The relay couldn't read a message." });
      this.desk.relayed.push(message);
      // Returns before `show`, because `end` closes the socket.
      if (message.type === 'end') return this.end(message.signedIn);
      this.act(message);
      this.show();
    });
  }

  private join(): void {
    changeComputer(this.desk, { status: 'awake', isOnline: true });
    this.send({ type: 'ready' });
    this.send({ type: 'ping' });
    // With a recipe, the guide focuses the first field at once. Without one, nothing has the focus
    // until the person clicks or submits.
    if (this.request.recipeId) this.guide();
    this.show();
  }

  private act(message: ClientMessage): void {
    const { form } = this;
    if (message.type === 'mouse' && message.kind === 'down') {
      form.click({ x: message.x * deskFrameSize.width, y: message.y * deskFrameSize.height });
    } else if (message.type === 'key' && message.kind === 'down') {
      if (message.key === 'Enter' || message.key === 'Tab') form.submit();
      else if (message.key === 'Backspace') form.erase();
      else form.type(message.text ?? '');
    } else if (message.type === 'text') {
      form.type(message.text);
    } else if (message.type === 'value') {
      form.type(message.text);
      // With a recipe the guide moves on after each value, whatever `submit` says. The flag
      // matters only without one.
      if (this.request.recipeId) this.guide();
      else if (message.submit) form.submit();
    } else if (message.type === 'navigate') {
      form.url = withScheme(message.url);
    }
  }

  /** Asks for the next field. A guide that has been failing lately gets stuck after the first. */
  private guide(): void {
    const { form } = this;
    // Submitting moves the focus to the first empty field, so each call of the guide goes one step
    // further.
    form.submit();
    const { focused, fields } = form;
    // With two fields, the first call gives step 0 of 2 (email), the next, once that is filled,
    // step 1 (password), and the last finds none empty and gives 2 of 2, which leads to the phone.
    // A suspect recipe stops at step 1.
    const progress = { step: focused ? fields.indexOf(focused) : fields.length, of: fields.length };
    const isSuspect = sampleRecipes.some(({ id, state }) => id === this.request.recipeId && state === 'suspect');
    if (!focused) {
      this.confirmOnPhone(progress);
    } else if (isSuspect && progress.step > 0) {
      this.send({
        type: 'recipe',
        state: 'stuck',
        ...progress,
        note: "The password field wasn't where it used to be.",
      });
    } else {
      this.send({ type: 'recipe', state: 'running', ...progress, note: `Your ${focused.field}` });
      this.send({ type: 'ask', field: focused.field, label: focused.label, ...progress });
    }
  }

  /** The last step happens away from the page, and takes as long as a step of a job. */
  private confirmOnPhone(progress: { step: number; of: number }): void {
    const instruction = 'Approve the sign-in on your phone. The demo does it for you.';
    this.send({ type: 'recipe', state: 'running', ...progress, instruction });
    const confirming = setTimeout(() => this.send({ type: 'recipe', state: 'done', ...progress }), this.desk.stepMs);
    // Keeps the late "done" from being sent to a closed socket.
    this.socket.on('close', () => clearTimeout(confirming));
  }

  private show(): void {
    // The task's own page is shown only when it was asked for and there is one; otherwise the
    // sign-in form is.
    const page = (this.request.page && this.desk.page) || this.form.page;
    // Messages that alter nothing, such as a mouse move or a pong, end here, which saves drawing a
    // picture for each.
    if (JSON.stringify(page) === this.shownPage) return;
    this.shownPage = JSON.stringify(page);
    this.send({ type: 'url', url: page.url });
    if (!this.request.page)
      this.send({ type: 'focus', field: this.form.focused?.field, label: this.form.focused?.label });
    // Drawing is asynchronous. Chaining keeps the frames in the order of the changes, so a slow
    // older picture can't arrive after a newer one.
    this.pictures = this.pictures.then(async () => {
      this.send({ type: 'frame', data: (await pageAsJPEG(page)).toString('base64'), ...deskFrameSize });
    });
  }

  private end(signedIn: boolean | null): void {
    const { desk } = this;
    const { site } = this.request;
    // Both false and null leave the list of sites as it was.
    if (signedIn) {
      // Replaces an earlier entry for the site, so a domain isn't listed twice and one that was
      // being forgotten counts as signed in again.
      const others = desk.sites.filter(({ domain }) => domain !== site);
      desk.sites = [...others, { domain: site, signedInAt: new Date().toISOString(), isForgetting: false }];
    }
    // True when an open task was waiting for this very site. The task resumes by itself at its
    // next look in `needSignIn`.
    const continued = signedIn === true && desk.tasks.some((task) => isOpenTask(task) && task.signInSite === site);
    this.send({ type: 'ended', signedIn, continued });
    this.socket.close();
  }

  private send(message: object): void {
    this.socket.send(JSON.stringify(message));
  }
}

function withScheme(address: string): string {
  return address.includes('://') ? address : `https://${address}`;
}
