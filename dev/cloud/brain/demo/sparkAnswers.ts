import type { ScriptedAnswer } from '../scriptedAnswer';
import { sampleSpark } from './sampleSpark';

export const sparkAnswers: ScriptedAnswer[] = [{ when: ({ purpose }) => purpose === 'agent', rounds: sampleSpark }];
