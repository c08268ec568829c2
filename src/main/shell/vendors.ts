import { textIfAny } from '@common/fieldSchemas';
import { tryParseJson } from '@common/json';
import type { ApiKeyProvider } from '@common/shell/apiKeys';
import { cutTo } from '@common/text';
import { z } from 'zod';
import { environmentVariable } from './environment';

const anthropicVersion = '2023-06-01';
const maximumErrorTextLength = 300;

const vendorOrigins: Record<ApiKeyProvider, string> = {
  anthropic: 'https://api.anthropic.com',
  openai: 'https://api.openai.com',
};

/** `PAVU_VENDOR_BASE_URL` stands in for both vendors. The user's key goes there, so only loopback is honoured. */
export function vendorURL(provider: ApiKeyProvider, path: string): string {
  const standIn = URL.parse(environmentVariable('PAVU_VENDOR_BASE_URL') ?? '');
  return (standIn?.hostname === '127.0.0.1' ? standIn.origin : vendorOrigins[provider]) + path;
}

export function vendorAuthHeaders(provider: ApiKeyProvider, apiKey: string): Record<string, string> {
  return provider === 'anthropic'
    ? { 'x-api-key': apiKey, 'anthropic-version': anthropicVersion }
    : { authorization: `Bearer ${apiKey}` };
}

const errorBodySchema = z.object({
  error: z.object({ type: textIfAny, code: textIfAny, param: textIfAny, message: textIfAny }),
});

export type VendorError = { type: string; code: string; param: string; message: string };

const noCreditCodes = new Set([
  'billing_error',
  'insufficient_quota',
  'credit_balance_exhausted',
  'project_spend_limit_exceeded',
]);

/** Either vendor, and under either member: OpenAI gives the kind as the type and the particular cause as the code. */
export function isOutOfCredit({ type, code }: { type?: string | null; code?: string | null }): boolean {
  return [type, code].some((name) => noCreditCodes.has(name ?? ''));
}

/** Both vendors describe a failure in the same shape; a gateway in between answers with anything. */
export async function readVendorError(response: Response): Promise<VendorError> {
  // The status alone is enough to explain the failure.
  const text = await response.text().catch(() => '');
  const error = errorBodySchema.safeParse(tryParseJson(text)).data?.error;
  const type = error?.type ?? '';
  const message = error?.message ?? cutTo(text, maximumErrorTextLength);
  return { type, code: error?.code ?? type, param: error?.param ?? '', message };
}
