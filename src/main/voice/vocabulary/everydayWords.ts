import { listedWords } from '@common/text';

/**
 * Words that people say to Pavu all day. The sound test is generous, so with "Send" on the screen or a "Tim" in memory
 * they would lose their "sound" and their "time". Apostrophes are left out, as they are when words are compared.
 */
export const everydayWords = listedWords(`
  able above account across act add address again against age ago agree ahead air alarm allow almost alone along
  already alright always among amount another answer anyone anything app apply area arent arm around arrive art ask
  attach away baby back bag ball bank bar base bath battery beat because become bed begin behind believe bell below
  best better bike bill bit black block blue board boat body bold book boss bottom bought box boy brain branch bread
  break brief bright bring broke broken brother brought brown bug build built bus busy button buy call calm came camera
  cancel cant car card care carry case cash cat catch cause cell center chair chance change charge chart chat cheap
  check child choice choose city class clean clear click clock close coat code coffee cold color column come comment
  company compare cook cool copy corner cost couldnt count country couple course cover crash create cross cup cursor
  cut dad daily dark data date day dead deal dear decide deep delete desk detail didnt different dinner doctor doesnt
  dog dollar done dont door dot double download draft drag draw dream dress drink drive drop dry due during each early
  easy eat edge edit either else email empty end enough enter error even event ever every exact example explain eye
  face fact fail fair fall family far fast father fault feel feet fell felt field fight figure file fill film final
  find fine finish fire fit fix flag flat flight floor fly folder follow font food foot forget forgot form forward
  found free friend front full fun game gave get gift girl give glad go goal gone got graph gray great green ground
  group grow guess guy hair half hall hand hang happen happy hard hasnt hate havent head hear heard heart heat heavy
  held hello help her hey hide high him his hit hold hole home hope host hot hotel hour house huge hundred hurt icon
  idea image inside instead isnt issue item ive job join jump keep kept key kid kind knew know label land large late
  later laugh launch lead learn least leave left leg less let letter level life lift light like limit line link list
  listen little live load local lock log long look lose lost lot loud love low luck lunch made mail main make man map
  mark market match matter maybe meal mean meant meet memory men menu mess message met middle mile milk mind mine
  minute miss mistake mode model mom moment money month mood morning mother mouse mouth move movie music mute name near
  need never news nice night noise none noon note nothing notice number offer office often oil once order own pace pack
  page paid paint pair paper parent park part party pass past paste path pause pay pen people person phone photo pick
  picture piece pin place plan plane plant play plus point pool poor port post power present press pretty price print
  problem project pull push put question quick quiet quit quite quote rain raise ran range rate rather reach read ready
  real really reason record red remember remind remove rent repeat reply report reset rest result return review ride
  right ring road role roll room root round route row rule run sad safe said sale same sat save saw say scale scene
  school score screen scroll search season seat second see seem seen select sell send sense sent series serve service
  set shall shape share sheet shift ship shop short shot shouldnt show shut sick side sight sign simple since sing
  single sister sit site size skip sleep slide slow small smart soft sold solve something son song soon sorry sort
  sound source space speak speed spell spend spent split spoke sport spot stack staff stage stand star start state stay
  step stick still stock stop store story street strong stuck study stuff style subject suit sum summary sun support
  sure switch system tab table tag take talk tall tap task tax tea teach team tell term test text than theyre thing
  think third though thought thread threw throw ticket till time timer tiny tip tired title today together told
  tomorrow tone tonight too took tool top topic total touch tour town track trade train trash travel tree trip trouble
  true trust try turn twice type undo unit until update upload use user usual value version video view visit voice
  volume wait wake walk wall want warm wash wasnt watch water way wear weather week weight weird well went wet while
  white whole whose wide wife win window wish within without woman wonder wont word work world worry worse worth
  wouldnt write written wrong wrote yeah year yellow yet youll young youre youve zero zone zoom
`);
