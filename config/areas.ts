/** The folders of `src/main`, from the top down. An area imports only from the rows below its own. */
export const areaRows = [
  ['app'],
  ['companion'],
  ['toolkit'],
  ['sparks', 'whisper', 'meetings', 'desk', 'onboarding', 'overlay'],
  ['memory', 'places', 'integrations', 'drawing'],
  ['screen', 'voice'],
  ['brain'],
  ['shell'],
];
