import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import { expect, it } from 'vitest';
import { configuration } from '../cloud/configuration';
import type { Route } from '../cloud/frame/traffic';
import type { StandInCloud } from '../cloud/standInCloud';
import { companionUnderTest } from '../testing/underTest/companionUnderTest';
import { cloudErrands } from './cloudErrands';
import { spoilAnswers, spoilers, strangeAnswers } from './hostileAnswers';
import { hugeText } from './hostileValues';

/** The words of a parser or of the engine, what a value that was not checked turns into, and a page taken for sound. */
const giveaway =
  /Cannot (read|convert)|is not (a function|iterable)|Unexpected (token|end)|invalid_type|Invalid (Date|time)|NaN|undefined|\[object |^"<!doctype/;

/** The journeys spoil the first two, and nobody reads what the others answer. */
const routesWithoutErrand = [
  'POST /brain/messages',
  'POST /desktop-auth/token',
  'POST /desktop-auth/logout',
  'POST /me/turns',
];

/** Runs each errand while `meddle` has its route, and gives what a brain or a page was told of each. */
async function runErrands(meddle: (cloud: StandInCloud, route: Route) => () => void) {
  const { companion, cloud } = await companionUnderTest();
  // Without own keys nothing is embedded, which no audio page would answer here.
  companion.account.setCloudConfig({ ...cloud.stateOf(configuration), byok: {} });
  const outcomes: { route: Route; told: string }[] = [];
  for (const [route, run] of cloudErrands(companion, cloud)) {
    const stopMeddling = meddle(cloud, route);
    outcomes.push({ route, told: JSON.stringify((await run().catch(placeErrorText)) ?? null) });
    stopMeddling();
  }
  expect(JSON.stringify(companion.getState()).includes(hugeText), 'a huge text in the state').toBe(false);
  expect(outcomes.filter(({ told }) => giveaway.test(told))).toEqual([]);
  return { cloud, outcomes };
}

it('reaches every route that changes something', async () => {
  const reached = new Set<string>(routesWithoutErrand);
  const { cloud, outcomes } = await runErrands(({ traffic }, route) =>
    traffic.intercept(route, async (_, proceed) => {
      const answer = await proceed();
      if (answer.ok) reached.add(route);
      return answer;
    }),
  );
  const wanted = [
    ...cloud.apiRoutes.filter((route) => !route.startsWith('GET')),
    ...outcomes.map(({ route }) => route),
  ];
  expect(wanted.filter((route) => !reached.has(route))).toEqual([]);
});

it.each(Object.entries(spoilers))('ends every errand plainly when its answer has %s', async (_, spoil) => {
  await runErrands((cloud, route) => spoilAnswers(cloud, spoil, route));
});

it.each(Object.entries(strangeAnswers))('ends every errand in few words when it gets %s', async (_, answer) => {
  const { outcomes } = await runErrands(({ traffic }, route) =>
    traffic.intercept(route, (_, proceed) => proceed().then(answer)),
  );
  expect(outcomes.filter(({ told }) => told.length > 5000).map(({ route }) => route)).toEqual([]);
});
