import type { ScriptedAnswer } from '../scriptedAnswer';
import { deskAnswers } from './deskAnswers';
import { drawingAnswers } from './drawingAnswers';
import { pointAtSomething, smallTalk } from './everydayAnswers';
import { meetingAnswers } from './meetingAnswers';
import { memoryAnswers } from './memoryAnswers';
import { placeAnswers } from './placeAnswers';
import { sparkAnswers } from './sparkAnswers';
import { whisperAnswers } from './whisperAnswers';

/** The first answer that fits is given. Each area keeps its own in a file beside this one. */
export const demoAnswers: ScriptedAnswer[] = [
  ...whisperAnswers,
  ...sparkAnswers,
  ...meetingAnswers,
  ...deskAnswers,
  ...memoryAnswers,
  ...placeAnswers,
  ...drawingAnswers,
  ...smallTalk,
  // This one fits every spoken turn, so it stays last.
  pointAtSomething,
];
