import { countWords } from '@common/text';

const minimumQuestionWords = 4;

const questionPattern =
  /\?\s*$|^(?:so\s+)?(?:what|why|how|when|where|who|which|can|could|would|do|does|did|are|is|have|has|tell me|walk me|describe|explain|give me)\b/i;

/** Recognizers often leave the question mark out, and "you there?" wants no suggested answer. */
export function deservesSuggestion(line: string): boolean {
  return questionPattern.test(line) && countWords(line) >= minimumQuestionWords;
}
