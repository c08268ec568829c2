/*
 * Pins down by example which clicks and key presses count as sending something out. A click yields
 * the label that gave it away, or null.
 */
import { expect, it } from 'vitest';
import { outwardClickOf, outwardKeyPressOf } from './outwardActions';

// Names are trimmed, and an empty or undefined one is passed over. Words that merely begin like
// "send" do not count, nor does a long sentence that opens with it.
it.each([
  [[' Send '], '', 'Send'],
  [['', undefined, 'Reply All'], 'the send button', 'Reply All'],
  [['Place your order'], '', 'Place your order'],
  [['भेजें'], '', 'भेजें'],
  [['Sender', 'Sending…', 'Reply'], 'sender field', null],
  [['Send us your thoughts on this page'], '', null],
  [['Go'], ' paper planes icon ', 'paper planes icon'],
  [[], 'the arrow that sends the message', 'the arrow that sends the message'],
  [[], 'the sending options', null],
])('a click on %j described as %j is outward as %j', (names, description, label) => {
  expect(outwardClickOf(names, description)).toBe(label);
});

// A search field does not send on Enter, but a message field whose channel name contains "search"
// does. Cmd+Enter counts even without a label, provided that the field is editable.
it.each([
  [[' Enter '], 'Message', true, true],
  [['return'], 'What’s happening?', true, true],
  [['enter'], 'Search messages', true, false],
  [['enter'], 'Reply to thread', true, true],
  [['enter'], 'Message #search-team', true, true],
  [['enter'], 'Say something to Kim', true, true],
  [['enter'], 'Chat to Sam', true, true],
  [['enter'], 'Reply to', true, false],
  [['enter'], 'Find a message to forward', true, false],
  [['cmd', 'enter'], null, true, true],
  [['cmd', 'enter'], 'Message', false, false],
  [['cmd', 'v'], 'Message', true, false],
])('%j in a field labelled %j (editable: %s) is outward: %s', (keys, label, isEditable, isOutward) => {
  expect(outwardKeyPressOf(keys, { role: 'Any', label, isEditable }) !== null).toBe(isOutward);
});
