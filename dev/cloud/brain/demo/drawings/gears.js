startOver();
const s = scene3d({ title: 'gears trade speed for force' });
say('meshed gears turn tooth for tooth.');
const train = [
  { teeth: 24, color: '#d9a441' },
  { teeth: 12, color: '#c9ced6' },
  { teeth: 18, color: '#c8754a' },
];
const [large, small, middle] = s.gears(train, { material: 'metal' });
say('the big one has twenty-four teeth.');
s.label(large, '24 teeth');
say('with half as many, this one spins twice as fast.');
s.label(small, '12 teeth');
say('and each gear reverses the one before it.');
s.label(middle, '18 teeth');
followups(['how does an engine work?', 'what else can you draw?']);
