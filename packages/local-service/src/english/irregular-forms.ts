/**
 * The first of each is the word itself. Forms that mostly are another word stay away: "a bit", "the
 * rose".
 */
const FORMS = `become became,begin began begun,bend bent,bite bitten,bleed bled,blow blew blown,
  break broke broken,breed bred,bring brought,build built,burn burnt,buy bought,catch caught,
  choose chose chosen,come came,creep crept,deal dealt,dig dug,draw drew drawn,dream dreamt,
  drink drank drunk,drive drove driven,eat ate eaten,fall fell fallen,feed fed,feel felt,
  fight fought,find found,flee fled,fly flew flown,forget forgot forgotten,forgive forgave forgiven,
  freeze froze frozen,give gave given,go went gone,grow grew grown,hang hung,hear heard,
  hide hid hidden,hold held,keep kept,know knew known,lead led,learn learnt,leave left,lend lent,
  lose lost,make made,mean meant,meet met,pay paid,ride rode ridden,ring rang,rise risen,run ran,
  say said,see saw seen,seek sought,sell sold,send sent,shake shook shaken,shine shone,shoot shot,
  show shown,shrink shrank shrunk,sing sang sung,sink sank sunk,sit sat,sleep slept,slide slid,
  speak spoke spoken,spend spent,spin spun,stand stood,steal stole stolen,stick stuck,sting stung,
  stink stank,strike struck,swear swore sworn,sweep swept,swell swollen,swim swam swum,swing swung,
  take took taken,teach taught,tear tore torn,tell told,think thought,throw threw thrown,
  understand understood,wake woke woken,wear wore worn,weave wove woven,weep wept,win won,
  write wrote written,calf calves,child children,foot feet,goose geese,half halves,knife knives,
  life lives,loaf loaves,man men,mouse mice,scarf scarves,shelf shelves,thief thieves,tooth teeth,
  wife wives,wolf wolves,woman women`

/** "Steal" for "stole" and "stolen", which no ending tells to be one word. */
export const BASE_FORMS: ReadonlyMap<string, string> = new Map(
  FORMS.split(/,\s*/).flatMap((forms) => {
    const [base = '', ...others] = forms.split(' ')
    return others.map((form): [string, string] => [form, base])
  }),
)
