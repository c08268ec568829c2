import type { ApiKeyProvider } from '@common/shell/apiKeys';
import { Refusal, readBody } from '../frame/replies';
import type { CloudContext, RouteGroup } from '../frame/routeGroup';
import { type BrainAsk, invalidRequest } from './brainAsk';
import { askFromChat, chatBody } from './chatRequest';
import { anthropicMessagesBody, askFromMessages, cloudMessagesBody, signatureAfter } from './messagesRequest';
import { standInBrain } from './standInBrain';
import { streamReply } from './streamReply';
import { chatForm, messagesForm, type WireForm } from './wireForms';

/** The keys that the stand-in vendors take. Point `PAVU_VENDOR_BASE_URL` at the website base to reach them. */
export const standInApiKeys: Record<ApiKeyProvider, string> = {
  anthropic: 'sk-ant-stand-in-not-a-real-key',
  openai: 'sk-stand-in-not-a-real-key',
};

export const brainRoutes: RouteGroup = ({ way, api, website, store, accounts, closing }) => {
  // A vendor knows nothing of Pavu's accounts: its requests go to the first user's brain.
  const answer = (context: CloudContext, ask: BrainAsk, form: WireForm, user = accounts.users[0]) => {
    const brain = store.of(standInBrain, user.id);
    return streamReply(brain.replyTo(ask), { context, form, pace: brain.pace, closing });
  };
  const answerMessages = (context: CloudContext, body: Parameters<typeof askFromMessages>[0]) => {
    const ask = askFromMessages(body);
    const promptLength = ask.system.length + ask.context.length + ask.userText.length;
    return answer(context, ask, messagesForm(signatureAfter(body), promptLength), context.var.user);
  };

  api.post('/brain/messages', async (context) => answerMessages(context, await readBody(context, cloudMessagesBody)));
  if (way !== 'demo') return;

  website.post(
    '/v1/messages',
    asVendor('anthropic', async (context) => answerMessages(context, await readBody(context, anthropicMessagesBody))),
  );
  website.post(
    '/v1/chat/completions',
    asVendor('openai', async (context) => answer(context, askFromChat(await readBody(context, chatBody)), chatForm())),
  );
  website.get('/v1/models', (context) => {
    const listModels = async () => Response.json({ data: [{ id: 'stand-in' }] });
    return asVendor(context.req.header('x-api-key') ? 'anthropic' : 'openai', listModels)(context);
  });
};

/** Checks the key, and writes refusals in the vendors' error form. */
function asVendor(provider: ApiKeyProvider, route: (context: CloudContext) => Promise<Response>) {
  return async (context: CloudContext): Promise<Response> => {
    try {
      checkKey(provider, context);
      return await route(context);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      const { status, code, details = [] } = error;
      const message = [error.message, ...details.map((problem) => `${problem.path}: ${problem.message}`)].join('; ');
      return Response.json({ error: { type: code, message, ...(provider === 'openai' && { code }) } }, { status });
    }
  };
}

function checkKey(provider: ApiKeyProvider, { req }: CloudContext): void {
  const key =
    provider === 'anthropic' ? req.header('x-api-key') : req.header('authorization')?.match(/^Bearer (.+)/)?.[1];
  if (key !== standInApiKeys[provider]) throw new Refusal(401, 'authentication_error', 'The key is not valid');
  if (provider === 'anthropic' && !req.header('anthropic-version'))
    throw invalidRequest('anthropic-version is missing');
}
