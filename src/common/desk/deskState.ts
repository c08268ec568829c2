import { z } from 'zod';
import { textOrNull, validItems } from '../fieldSchemas';
import { deskApprovalSchema } from './deskApproval';
import { deskTaskSchema } from './deskTask';

const deskComputerSchema = z.object({
  /** Only "provisioning", "waking" and "failed" are told apart. */
  status: z.string(),
  isOnline: z.boolean(),
  /** A new value means that a new picture of its screen is waiting. */
  screenAt: textOrNull,
  screenUrl: textOrNull,
  screenMode: z.enum(['browser', 'terminal', 'reader', 'editor']).catch('browser'),
  /** The lines that the other screen modes are drawn from. */
  terminal: z.array(z.string()).catch([]),
  activity: textOrNull,
});
export type DeskComputer = z.infer<typeof deskComputerSchema>;

const deskSiteSchema = z.object({
  domain: z.string(),
  signedInAt: z.string(),
  /** Its cookies go when the Desk is next awake. */
  isForgetting: z.boolean().default(false),
});
export type DeskSite = z.infer<typeof deskSiteSchema>;

/** A sign-in that the Desk can guide. Its `state` is "suspect" when it has been failing lately. */
const signInRecipeSchema = z.object({ id: z.string(), name: z.string(), domain: z.string(), state: z.string() });
export type SignInRecipe = z.infer<typeof signInRecipeSchema>;

export const deskOverviewSchema = z.object({
  /** `null` until the first job sets the computer up. */
  desk: deskComputerSchema.nullable().default(null),
  /** Open and recently finished, newest first. */
  tasks: z.array(deskTaskSchema),
  approvals: validItems(deskApprovalSchema),
  sites: validItems(deskSiteSchema),
  recipes: validItems(signInRecipeSchema),
});
export type DeskOverview = z.infer<typeof deskOverviewSchema>;

/** The sites that the Desk can still use as the user. */
export function signedInDomains(overview: Pick<DeskOverview, 'sites'> | null): string[] {
  return overview?.sites.filter(({ isForgetting }) => !isForgetting).map(({ domain }) => domain) ?? [];
}

export interface DeskState {
  isAvailable: boolean;
  overview: DeskOverview | null;
  error: string | null;
  /** Grows with every change of the overview, and is never reset. */
  revision: number;
}

export const emptyDeskState: DeskState = { isAvailable: false, overview: null, error: null, revision: 0 };
