import { listedWords } from './wordList';

/** Names that a recognizer knows well. When it writes one, it has most likely heard that one. */
export const commonGivenNames = new Set(
  listedWords(`
    aaron abby adam adrian alan albert alberto alex alexa alexander alexandra alice alicia alison allen amanda amelia amy
    andre andrea andrew andy angela angelo ann anna anne annie anthony anton antonia antonio barbara barry becky bella
    ben bernie beth betty bob bobby bonnie brad brandon brendan brett brian brianna bruce cameron carl carla carlo carlos
    carly carol caroline carrie casey cathy charles charlie chloe chris christian christina christine cindy claire clara
    claudia claudio colin connie corey craig dale dan dana daniel daniela danielle danny darren dave david dawn dean
    debbie denise dennis derek diana diane diego dina don donna doris doug dylan eddie edward eileen elaine elena eli
    ella ellen ellie emil emily emma eric erica erin ethan eva evan eve fernanda fernando fiona frances francesca
    francesco francis frank fred freda gabriel gabriela gary gene george georgia gerald gina glenn gloria grace greg
    hannah harry heather helen helena henry holly hugo ian irene isaac isabel isabella ivan jack jackie jacob jake james
    jamie jan jane janet jasmine jason jay jean jeff jen jenna jenny jeremy jerry jess jesse jessica jill jim jimmy joan
    joanna joanne jody joe joel john johnny jon jonah jordan jose joseph josh joy joyce juan judy julia julian juliana
    julie julio justin kara karen karl kate katie kayla keith kelly ken kenny kerry kevin kim kira kristen kyle lana lara
    larry laura lauren leah lee lena leo leon lewis liam lily linda lisa logan lois lola lori louis louisa louise lucas
    lucia lucy luis luke luna lynn maggie mandy mara marc marcia marco marcus margaret maria marie marina mario marion
    marta martha martin martina marty mary mason matt max maya meg megan mel melanie melissa mia michael michelle mick
    mike mila miles millie milo mindy mira molly mona monica nancy naomi natalie nate nathan ned neil nick nico nicola
    nicole nikki nina noah noel nora oliver olivia omar oscar owen pam pat patricia patrick paul paula paulo pedro peggy
    penny pete peter phil philip polly rachel ralph randy ray rebecca rene rich richard rick ricky rita rob robert
    roberta roberto robin rod roger ron rory rosa rose ross roy ruben ruby russ ruth ryan sally sam sandra sandy sara
    sarah scott sean seth shane sharon shawn sheila shelly simon simone sofia sonia sophia sophie stan stella stephanie
    stephen steve steven sue susan suzanne tammy tanya tara ted teresa terry tess theo thomas tim timmy tina toby todd
    tom tommy tony tracy troy tyler valerie vera vicky victor victoria vince walter wanda wayne wendy william zach zoe
  `),
);
