import { textIfAny } from '@common/fieldSchemas';
import { tryParseJson } from '@common/json';
import type { ApiKeyProvider } from '@common/shell/apiKeys';
import { cutTo } from '@common/text';
import { environmentVariable } from '@main/shell/environment';
import { z } from 'zod';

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
  error: z.object({ type: textIfAny, code: textIfAny, message: textIfAny }),
});

/** Both vendors describe a failure in the same shape; a gateway in between answers with anything. */
export async function readVendorError(response: Response): Promise<{ type: string; code: string; message: string }> {
  // The status alone is enough to explain the failure.
  const text = await response.text().catch(() => '');
  const error = errorBodySchema.safeParse(tryParseJson(text)).data?.error;
  const type = error?.type ?? '';
  return { type, code: error?.code ?? type, message: error?.message ?? cutTo(text, maximumErrorTextLength) };
}
