/*
 * Walks the demo's drawings as a user would, from one opening question through the follow-up pills
 * that each drawing offers. Every path is replayed in a new DrawingStudio, and the studio's
 * description goes into each turn's context, because some answers need an earlier drawing to be
 * there.
 */
import { expect, it } from 'vitest';
import { DrawingStudio, drawingScreen } from '../../../testing/underTest/drawingStudio';
import { buildAsk } from '../brainAsk';
import { isAnswerTo, playRound } from '../scriptedAnswer';
import { demoAnswers } from './demoAnswers';
import { drawingAnswers } from './drawingAnswers';

const texts = ['confirmed 14 to 16 May', '€3,600', '€6,150', '€4,680', 'approve the difference by Friday', 'Send'];
/**
 * Ids start at 1, so the "Message" field is #7 in the screen map, and the reply drawing finds it
 * by that number.
 */
const items = [...texts.map((text) => ({ text, role: undefined })), { text: 'Message', role: 'field' }].map(
  (item, index) => ({ ...item, id: index + 1, x: 300, y: 100 + 70 * index, w: 200, h: 16 }),
);
const screenMap = items.map(({ id, role, text }) => `#${id} ${role ? `${role} ` : ''}"${text}" at 0,0`).join('\n');

it('draws every answer cleanly, and each of their pills leads to another drawing', async () => {
  const screen = drawingScreen(1440, 900, { items, freeRegion: { x: 860, y: 60, width: 560, height: 800 } });
  const drawn = new Set<unknown>();
  const paths = [['explain this email']];
  const asked = new Set(paths.flat());

  // The loop keeps going over paths that are pushed while it runs. Pills lead back to one another,
  // so the asked set is what makes it end.
  for (const path of paths) {
    const studio = new DrawingStudio(screen);
    let pills: string[] = [];
    for (const question of path) {
      const context = [screenMap, studio.director.describe(), question];
      const message = { role: 'user' as const, texts: context, calls: [], results: [] };
      const ask = buildAsk([message], { system: '', toolNames: ['draw'], body: null });
      const answer = demoAnswers.find((candidate) => isAnswerTo(candidate, ask));
      const [call] = answer ? playRound(answer, ask) : [];
      if (call?.type !== 'toolCall' || call.name !== 'draw') throw new Error(`Nothing is drawn for "${question}".`);

      const { notes, all } = await studio.draw(JSON.parse(call.inputJSON).program);
      expect(notes, question).toBe('');
      drawn.add(answer);
      // Overwritten for each question, so only the pills of the path's last drawing extend it.
      pills = all('followups').flatMap(({ questions }) => questions);
    }
    for (const pill of pills.filter((question) => !asked.has(question))) {
      asked.add(pill);
      paths.push([...path, pill]);
    }
  }
  // Fails both when a drawing can't be reached through pills and when a pill is answered from
  // outside drawingAnswers.
  expect(drawn).toEqual(new Set(drawingAnswers));
});
