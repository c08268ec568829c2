/*
 * Holds the scripts that stand in for real work on the desk. `scriptFor` picks one of two from the
 * wording of the task, and `watchCheck` makes one for a watch. Each drives a `DeskWork` step by
 * step and returns the report as Markdown or plain text; the waiting, the approvals and the
 * stopping are left to those steps, so a script reads as a straight line.
 */
import type { PlaceThingOf } from '@common/places/placeThing';
import type { DeskWork, TaskScript } from './deskWork';
import { shopDomain } from './sampleDesk';

/** Whatever it is asked, the demo's Desk books a table or orders coffee. */
export function scriptFor(text: string): TaskScript {
  // Matches whole words in any case: "Book a table" books, while "bookshop" or "tables" alone
  // falls through to coffee.
  return /\b(?:book|table|dinner)\b/i.test(text) ? bookTable : orderCoffee;
}

/** The demo's watches always find what they are waiting for. */
export function watchCheck(watch: PlaceThingOf<'watch'>['body']): TaskScript {
  return async (work) => {
    await work.show('reader', `Looking at ${watch.target}`, [`Searching: ${watch.target}`, 'Sample results']);
    const now = new Date().toISOString();
    const note = 'A sample result of the demo';
    // Changes the watch itself, not a copy, and only after the step above, so a check stopped
    // during it leaves the watch untouched. What was seen is set to the condition, which makes it
    // a hit.
    Object.assign(watch, { lastSeen: watch.condition, lastNote: note, lastCheckedAt: now, lastHitAt: now });
    // Has the same three lines, SEEN, HIT and NOTE, as the weekly checks in the sample history.
    return `SEEN: ${watch.condition}\nHIT: yes\nNOTE: ${note}`;
  };
}

async function orderCoffee(work: DeskWork): Promise<string> {
  const url = `https://${shopDomain}/checkout`;
  work.task.plan = { may: { buy: true, delete: false } };
  await work.show('reader', 'Reading your last orders', [
    `https://${shopDomain}/account/orders`,
    'Your orders',
    'Last month: Huila, Colombia, 1 kg of whole beans, €28.50. Delivered in two days.',
    'Two months ago: Huila, Colombia, 1 kg of whole beans, €28.50.',
    'In the spring: Sidama, Ethiopia, 500 g of whole beans, €17.00, and a pack of filters.',
  ]);
  // Comes before the checkout page is opened. It returns at once if the shop is already among the
  // desk's sites.
  await work.needSignIn(shopDomain);
  // Has to come before `ask`: it sets the desk's page, which the approval carries along as its
  // screenshot.
  await work.browse('Filling the cart', {
    url,
    heading: 'Checkout',
    rows: [
      { label: 'Your order', value: 'Huila, Colombia · 1 kg' },
      { label: 'Total, with delivery', value: '€28.50' },
    ],
    button: 'Place order',
  });
  // Holds the script until somebody decides. The `facts` repeat the button and the address of the
  // page just shown, so they need to change together.
  const { decision } = await work.ask({
    title: 'Order 1 kg of coffee for €28.50?',
    summary: 'The same beans as last time, paid with your saved card. This is the demo: nothing is really bought.',
    kind: 'action',
    allowedDecisions: ['allow-once', 'allow-always', 'deny'],
    facts: { kind: 'buy', site: shopDomain, action: 'click', element: 'Place order', url, reason: 'spends money' },
  });
  // Both ways of allowing go on alike from here. A refusal is an ordinary report, so the task
  // still ends as done, without a receipt.
  if (decision === 'deny') return 'I left the coffee in the cart and ordered nothing.';

  await work.show('terminal', 'Saving the receipt', [
    '$ mkdir -p out',
    '$ pdftotext Downloads/order-4127.pdf - | head -3',
    'Bean Shop, order 4127',
    'Huila, Colombia, 1 kg    28.50',
    'Arrives on Tuesday',
  ]);
  // The file is attached to the task once this step has finished, before the report is returned.
  await work.writeFile('receipt.md', 'text/markdown', [
    '# Order 4127',
    '',
    'Huila, Colombia, 1 kg: €28.50',
    'Arrives on Tuesday.',
  ]);
  return `I ordered the coffee for **€28.50**, and it arrives on Tuesday. [Track it](https://${shopDomain}/orders/4127).`;
}

async function bookTable(work: DeskWork): Promise<string> {
  const site = 'tables.example';
  // Serves both as the first option offered and as the time reported when no time was picked, so
  // the two can't drift apart.
  const firstFreeTime = '19:00';
  work.task.plan = { may: { book: true } };
  await work.needSignIn(site);
  await work.browse('Looking for a table', {
    url: `https://${site}/taberna`,
    heading: 'Taberna do Largo',
    rows: [{ label: 'Party', value: 'Two, on Friday' }],
    button: 'Choose a time',
  });
  const times = [
    { label: firstFreeTime, description: 'On the terrace' },
    { label: '20:30', description: 'Inside' },
  ];
  const wishes = [{ label: 'A quiet corner' }, { label: 'Vegetarian menu' }];
  // The answers come back under each `questionId`, as lists even where one choice is allowed; the
  // lines below read them by the names `time` and `wishes`.
  const { answers } = await work.ask({
    title: 'Two things before I book',
    summary: null,
    kind: 'question',
    allowedDecisions: ['answer', 'deny'],
    facts: {
      site,
      questions: [
        { questionId: 'time', header: 'Time', question: 'Which time suits you?', multiSelect: false, options: times },
        {
          questionId: 'wishes',
          header: 'Wishes',
          question: 'Anything to ask for?',
          multiSelect: true,
          options: wishes,
        },
      ],
    },
  });
  const asked = answers?.wishes?.length ? ` I asked for: ${answers.wishes.join(', ')}.` : '';
  // An answer of "20:30" is reported as it is; without one the report says 19:00.
  return `I booked Taberna do Largo for Friday at **${answers?.time?.[0] ?? firstFreeTime}**.${asked}`;
}
