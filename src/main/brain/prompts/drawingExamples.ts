/*
 * Pairs sample questions with the drawing programs that answer them, as worked examples for a
 * prompt. Each program is imported with `?raw`, so it arrives as source text and does not run
 * here. prompts.ts formats the entries in array order, and prompts.test.ts splits each program
 * into its spoken beats to check its form.
 */
import addCache from './drawingExamples/addCache.js?raw';
import fridge from './drawingExamples/fridge.js?raw';
import matrices from './drawingExamples/matrices.js?raw';
import repaintRobot from './drawingExamples/repaintRobot.js?raw';
import robot from './drawingExamples/robot.js?raw';
import shareLink from './drawingExamples/shareLink.js?raw';
import spreadsheet from './drawingExamples/spreadsheet.js?raw';
import squaredSum from './drawingExamples/squaredSum.js?raw';

/**
 * `situation` says what is already on screen, for programs that refer to existing items.
 * prompts.ts puts it in brackets after the quoted question, and leaves the brackets out when it is
 * absent.
 */
type DrawingExample = { question: string; situation?: string; program: string };

/** The worked examples from which the brain learns to draw. Each must run cleanly in the drawing sandbox. */
export const drawingExamples: DrawingExample[] = [
  {
    question: 'how do i share this with a link?',
    situation: 'a web page with its share dialog open: #7 is Share, #18 the access menu, #21 Copy link',
    program: shareLink,
  },
  {
    question: 'explain this sheet to me',
    situation:
      'a spreadsheet: #4 is the formula bar, #11 the header row, #14 the first month, #22 the last amount, #25 the total',
    program: spreadsheet,
  },
  { question: 'how does a fridge work?', program: fridge },
  { question: "why isn't a plus b squared just a squared plus b squared?", program: squaredSum },
  { question: 'how do i multiply two matrices?', program: matrices },
  { question: 'build me a little robot', program: robot },
  {
    question: 'where would a cache go?',
    situation: 'a card is up: node "browser" at 250,330, node "server" at 560,330, and an arrow "request" between them',
    program: addCache,
  },
  { question: 'make it red and give it an antenna', situation: 'the robot is up', program: repaintRobot },
];
