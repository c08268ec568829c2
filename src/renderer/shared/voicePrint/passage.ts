/** About thirty seconds at a normal pace. */
export const voiceEnrollmentPassage = [
  "Hi Pavu, this is my voice, and I'm reading this so you can recognize it.",
  'I talk with people all day long: in person, on calls and in messages.',
  'Please keep track of what I agree to do, the dates we settle on, and the questions I still owe an answer to.',
  'If I promise to send the report by Friday, write that deadline down.',
  "If I say I'll follow up with someone next week, don't let me forget it.",
  'Thanks for listening, and for helping me out.',
].join(' ');
