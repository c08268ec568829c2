import { listedWords } from '../text';

const wordSet = (words: string) => new Set(listedWords(words));

/** They hold a sentence together, so a password that is said in plain words ends before the first of them. */
export const functionWords = wordSet(`
  a about above across after again against all almost along already also always an and another any anymore anything
  anyway anywhere are around as at away back be because been before behind being below beside between beyond both but
  by can can't could did do does don't down during each either else enough even ever every everything everywhere except
  far few for from further gonna gotta had has have he her here hers him his how however i i'd i'll i'm if in indeed inside instead
  into is isn't it it's its just kind kinda later least less like lowercase many maybe me might mine more most much must my near
  neither never next no none nor not nothing now nowhere of off often ok okay on once only onto or other otherwise our
  ours out outside over past pavu per perhaps please pretty quite rather remember right she should since so some somehow something
  somebody someone sometimes somewhat somewhere soon sort still such than thanks that that's the their theirs them then there therefore
  these they this those though through thus to today tomorrow too under unless until up uppercase upstairs downstairs us very via
  was way we well what whatever when where whether which whichever while who whose why will with within without would
  yet you your yours
`);

/** What people say about a password without giving it away. */
export const descriptions = wordSet(`
  absent absurd accurate active alphanumeric alright ancient arbitrary autofill automatic awkward bad basic best better big
  bigger biometric blank blurry broke broken built bulletproof case cheap chosen clear common complete complex confidential consistent convenient
  correct corrupt crap crappy crazy critical crucial current dead decent default dependent different difficult dodgy
  done due dumb easier easy empty entropy equal essential exempt expiry fake false fine fingerprint forbidden forgotten found free
  fresh funny garbage gibberish given gone good great handy hard harder hash held hidden hint history horrid huge
  id identical idiotic iffy important impractical inactive inadequate incomplete inconvenient incorrect independent insane insecure
  insufficient invalid irrelevant junk kaput kept key known lame left legit length lengthy live long longer lost lousy
  made mandatory massive meant mediocre messy necessary new newer nice nonsense normal null numbers numeric obsolete
  odd old older open optional overdue overkill part pathetic perfect personal plain plaintext policy poor present private
  problematic public put random read ready real recent redundant reset risky rubbish safe safer same secret secure
  sent separate set shit short shorter shown silly similar simple simpler single sloppy small solid sso stale standard stolen strange
  strength strict strong stronger stuck stupid sufficient super sure taken tba tbd temporary tiny toast tough tricky trivial trouble
  true typical ugly unclear unique unknown unnecessary unsafe unset unusual urgent valid weak weaker weird
  worse worst worth written wrong
`);

/** Participles, adverbs and the like. A "butterfly" or a "spring" may well be a password. */
export const describingEnding = /(?:[aeiouy].*(?:ed|ing)|[ai]ble|ous|ful|less|[st]ive|[^f]ly|['’]s)$/;

/** A number before one of these measures something. */
export const units = wordSet(`
  bit bits byte bytes character characters chars days digit digits feet hours kilometers kilometres km letters meters
  metres miles minutes mm months percent pixels seconds steps symbols weeks words yards years
`);
