import { listedWords } from '@common/text';

/** Names that a recognizer knows well. When it writes one, it has most likely heard that one. */
export const commonGivenNames = new Set(
  listedWords(`
    aaron abby adam adrian aisha alan albert alberto alex alexa alexander alexandra ali alice alicia alison allen amanda
    amelia amir amira amy andre andrea andrew andy angela angelo anil anita ann anna anne annie anthony anton antonia
    antonio anya arjun arun asha barbara barry becky bella ben bernie beth betty bob bobby bonnie boris brad brandon
    brendan brett brian brianna bruce cameron carl carla carlo carlos carly carol caroline carrie casey cathy charles
    charlie chen chloe chris christian christina christine cindy claire clara claudia claudio colin connie corey craig
    dale dan dana daniel daniela danielle danny darren dave david dawn dean debbie deepa denise dennis derek diana diane
    diego dina don donna doris doug dylan eddie edward eileen elaine elena eli ella ellen ellie elsa emil emilio emily
    emma eric erica erin ethan eva evan eve fatima felix fernanda fernando fiona frances francesca francesco francis
    frank fred freda gabriel gabriela gary gene george georgia gerald gina glenn gloria grace greg hannah hans harry
    hassan heather helen helena henry hiro holly hugo hussein ian igor ines irene isaac isabel isabella ivan ivana jack
    jackie jacob jake jamal james jamie jan jane janet jasmine jason jay jean jeff jen jenna jenny jeremy jerry jess
    jesse jessica jill jim jimmy jin joan joanna joanne jody joe joel john johnny jon jonah jordan jorge jose joseph
    josh joy joyce juan judy julia julian juliana julie julio jun justin kamal kara karen karim karina karl kate katie
    kayla keith kelly ken kenji kenny kerry kevin kim kira kiran kristen kyle lana lara larry lars laura lauren layla
    leah lee lei lena leo leon lewis li liam lily lin linda lisa logan lois lola lori louis louisa louise luca lucas
    lucia lucy luis luisa luke luna lynn maggie mandy manuel mara marc marcia marco marcus marek margaret maria marie
    marina mario marion marta martha martin martina marty mary mason mateo matt max maya meg megan mei mel melanie
    melissa mia michael michelle mick miguel mike mila miles millie milo mina mindy ming mira molly mona monica nadia
    nancy naomi natalia natalie nate nathan ned neha neil nick nico nicola nicole nikhil nikki nina nisha noah noel noor
    nora oleg olga oliver olivia omar oscar owen pablo pam pat patricia patrick paul paula paulo pavel pedro peggy penny
    pete peter petra phil philip pierre polly priya rachel rafael rahul raj ralph rami randy rania ravi ray rebecca rene
    rich richard rick ricky rita rob robert roberta roberto robin rod roger rohan rohit ron rory rosa rose ross roy
    ruben ruby russ ruth ryan sally sam sami samir samira sana sandra sandy sanjay sara sarah sasha scott sean sergei
    sergio seth shane sharon shawn sheila shelly simon simone sofia sonia sophia sophie stan stella stephanie stephen
    steve steven sue sunil susan suzanne sven tammy tanya tara tariq ted teresa terry tess theo thomas tim timmy tina
    toby todd tom tommy tony tracy troy tyler valerie vera vicky victor victoria vince walter wanda wayne wei wendy
    william yoko yuki yuri zach zara zoe
  `),
);
