import { listedWords } from '@common/text';

/** Never a name worth listening for, however they are written. */
export const commonCapitalizedWords: ReadonlySet<string> = new Set(
  listedWords(`
    the a an and or but so if then than that this these those there their they them he she it its we you your our my
    me i is are was were be been being have has had do does did will would can could should may might must shall in
    on at to for from with by of about into over after before under between through during without within what when
    where which who whom whose why how not no yes also only just very more most much many some any each every all
    both few other another such same own new old first last next good bad big small long short high low user pavu
    monday tuesday wednesday thursday friday saturday sunday january february march april june july august september
    october november december today tomorrow yesterday morning evening night week month year likes prefers uses works
    lives wants needs since until always never often usually sometimes currently mac macbook iphone ipad apple google
    microsoft
  `),
);
