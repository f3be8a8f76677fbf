import { withoutForms, withoutUnwanted } from './asked-form.ts'
import { withoutLengths } from './asked-length.ts'
import { isSmallWord, listed, stemOf, wordsIn } from './english.ts'

/** What a request wants to hear of. */
export type AskedTopic = {
  /** As the plan names it: "the price of breakfast". */
  phrase: string
  stems: string[]
}

/** They ask for a video, and for nothing that is said in it. */
const ABOUT_VIDEOS =
  listed(`make made making makes create creating cut cuts cutting find finding get getting
  give take want wants need needs like likes love please thanks thank hi hello hey okay ok yes no now let
  lets look looking search pick choose select show shows showing turn prepare same plan brief start started
  starting over change changed clip clips short shorts shorter longer long reel reels teaser teasers trailer
  moment moments highlight highlights story stories part parts bit bits piece pieces section sections scene scenes passage
  passages minute minutes second seconds sec secs min mins half video videos film films movie footage
  recording recordings upload file files podcast episode stream interview vlog talk talks talking talked
  tell tells telling told say says saying said speak speaks speaking spoke mention mentions mentioned
  mentioning discuss discusses discussed discussing explain explains explained explaining answer answers
  question questions topic topics subject about regarding concerning around where when whenever best better
  good great strong stronger strongest top funny funniest fun viral engaging exciting interesting important
  key main emotional powerful catchy nice cool something anything everything thing things someone somebody
  anybody everybody nobody people edit edits edited editing finished montage vertical horizontal square portrait
  landscape wide format formats style styles version versions caption captions subtitle subtitles hook hooks
  title titles text texts music sound transition transitions effect effects zoom colour colours color colors
  fast quick quickly slow professional basic advanced simple clean minimal bold big small new another other
  different few several couple many one two three four five six seven eight nine ten first last only
  tiktok instagram youtube facebook twitch linkedin social media post posts posting publish ready whole
  pull pulls grab extract extracts gather collect produce generate build focus focused focusing feature featuring
  chop chopped slice sliced split ones well punchy boring dull laugh laughs laughing share sharing
  tiktoks podcasts upright x least per sum intro joke jokes quote quotes recorded filmed webinar meeting lecture yellow red blue green white black pink orange purple entire full script follow followed following rather instead use using used add adding keep keeping remove put include including maybe also really`)
/** Behind "about" they are a topic all the same: "about social media". */
const NAMED_TOPICS = listed('love music people social media sound colour colours color colors')
/** Two of them are enough to tell another language, which nothing here reads. */
const OTHER_LANGUAGES =
  /(?<!\p{L})(?:de|del|des|du|di|della|dal|el|la|las|le|les|los|lo|que|che|para|pour|per|con|com|avec|una|une|uma|um|mi|mon|ma|mes|mio|meu|et|en|dans|sur|sobre|il|gli|os|das|dos|mach|mir|bitte|und|vom|von|mit|über|ein|eine|einen|der|ist|haz|saca|crea|crie|fai|fais|\p{L}*[àáâãçèéêíñóôõùú]\p{L}*)(?!\p{L})/giu
/** "For my students" and "to share with friends" say who is to watch. */
const AUDIENCE =
  /(?<!\b(?:look|looking|search|searching)\s)\b(?:for|share(?: \w+)? with)\b[^.,;:!?\n]*?(?=$|[.,;:!?\n]|\babout\b)/gi
/** "My viewers are beginners" says it too. */
const VIEWERS =
  /\b(?:my|our) (?:audience|followers|viewers|fans|subscribers|customers) (?:is|are|have|love|like|want)\b[^.,;:!?\n]*/gi
/** "This is my talk about bread" */
const INTRODUCTION =
  /\b(?:this|here|it)(?:['’]s| is) (?:an?|the|my|our) (?:[\w-]+ ){0,4}?(?:video|film|talk|speech|lecture|podcast|episode|interview|recording|stream|vlog)\b[^.,;:!?\n]*/gi
const AS_SAID_BACK: Record<string, string> = {
  my: 'your',
  our: 'your',
  me: 'you',
  i: 'you',
  we: 'you',
}

/** "On what it costs" is about "what it costs", and "with the dog" about "the dog". */
const OPENS_PHRASE = /^(?:the|an?|my|our|what|how|why)$/i

/** "I'd" and "don't" say no more than "I" and "do". */
const CONTRACTION = /(?:n['’]t|['’](?:d|s|m|ll|re|ve))$/

const isSmall = (word: string): boolean => isSmallWord(word.replace(CONTRACTION, ''))

const isTopical = (word: string): boolean =>
  !isSmall(word) && !ABOUT_VIDEOS.has(word) && !/^\d/.test(word)

/** The longest runs of words that begin and end with a topical one. */
function runsOf(words: string[]): string[][] {
  const runs: string[][] = []
  let open: string[] | undefined
  let between: string[] = []
  let isNamed = false
  for (const [at, word] of words.entries()) {
    const plain = word.toLowerCase()
    isNamed = NAMED_TOPICS.has(plain) && (isNamed || words[at - 1]?.toLowerCase() === 'about')
    if (isNamed || isTopical(plain)) {
      if (open) open.push(...between, word)
      else {
        const opening = between.findIndex((each) => OPENS_PHRASE.test(each))
        runs.push((open = [...(opening < 0 ? [] : between.slice(opening)), word]))
      }
      between = []
    } else if (isSmall(plain)) between.push(word)
    else {
      open = undefined
      between = []
    }
  }
  return runs
}

/** Whoever introduces a video and then asks for something wants what they ask for. */
function demandIn(line: string): string {
  const told = withoutUnwanted(withoutForms(withoutLengths(line)))
    .replace(AUDIENCE, ' ')
    .replace(VIEWERS, ' ')
  const demand = told.replace(INTRODUCTION, ' ')
  return /\w/.test(demand) ? demand : told
}

const topicIn = (line: string): AskedTopic | undefined => {
  if (new Set(line.toLowerCase().match(OTHER_LANGUAGES)).size > 1) return undefined
  const clauses = demandIn(line).split(/[.,;:!?()\n]+/)
  const runs = clauses.flatMap((clause) => runsOf(wordsIn(clause)))
  if (runs.length === 0) return undefined
  const phrases = runs.map((run) =>
    run.map((word) => AS_SAID_BACK[word.toLowerCase()] ?? word).join(' '),
  )
  const topical = runs.flat().filter((word) => !isSmall(word.toLowerCase()))
  return {
    phrase: new Intl.ListFormat('en').format(phrases),
    stems: [...new Set(topical.map(stemOf))],
  }
}

/** The latest line that names a topic counts. */
export const askedTopicOf = (request: string): AskedTopic | undefined =>
  request
    .split('\n')
    .map(topicIn)
    .findLast((topic) => topic !== undefined)

/** Whether a further message is about what is to be heard, and not about how it is to look. */
export const namesTopic = (message: string): boolean =>
  /\b(?:about|regarding|concerning|mention\w*|where|talk\w*)\b/i.test(message) &&
  askedTopicOf(message) !== undefined
