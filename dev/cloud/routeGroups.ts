/*
 * Gathers the route groups into one list. An entry is a function that gets the frame and registers
 * its own routes on it, so a new group needs both an import and a place in the list.
 */
import { brainRoutes } from './brain/brainRoutes';
import { configurationRoutes } from './configuration';
import { deskRoutes } from './desk/deskRoutes';
import type { RouteGroup } from './frame/routeGroup';
import { integrationRoutes } from './integrations/integrationRoutes';
import { meetingRoutes } from './meetings/meetingRoutes';
import { taskRoutes } from './meetings/taskRoutes';
import { voiceProfileRoutes } from './meetings/voiceProfile';
import { memoryRoutes } from './memory/memoryRoutes';
import { phoneRelayRoutes } from './phoneRelay';
import { placeRoutes } from './places/placeRoutes';
import { recognitionRoutes } from './recognition/recognitionRoutes';
import { signInRoutes } from './signIn/signInRoutes';
import { speechRoutes } from './speech/speechRoutes';
import { turnReportRoutes } from './turnReports';
import { websiteRoutes } from './website';

/**
 * The headings only sort the entries for the reader: placeRoutes stands under Memory, yet also
 * reads the phone's state to mark places at work.
 */
export const routeGroups: RouteGroup[] = [
  // Account
  signInRoutes,
  configurationRoutes,
  websiteRoutes,
  turnReportRoutes,
  // Brain
  brainRoutes,

  // Voice
  recognitionRoutes,
  speechRoutes,

  // Memory
  memoryRoutes,
  placeRoutes,
  integrationRoutes,

  // Sparks
  phoneRelayRoutes,

  // Meetings
  meetingRoutes,
  taskRoutes,
  voiceProfileRoutes,

  // Desk
  deskRoutes,
];
