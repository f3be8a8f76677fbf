import { isOnlyMood } from './moods.ts'

const NUMBER = String.raw`(?:\d+|two|three|four|five|six|seven|eight)`
/** "2 funny ones and the dog", "two sad ones plus the one where he cries" */
const BESIDE = new RegExp(
  String.raw`(\b${NUMBER} (?:really |very )?(\p{L}+) (?:ones|clips|bits|moments),? (?:and|plus|& |\+ )\s*)the (?!rest\b|others?\b)(?:one (?=about|with|where|of|on))?`,
  'iu',
)

/** "Top 3 plus the dog", but not "3 clips and the dog" */
const PLUS = new RegExp(
  String.raw`(\b(?:top|best) ${NUMBER}|\b${NUMBER} (?:best|clips|ones))(,? (?:plus|\+) )(?=the (?!rest\b|others?\b))`,
  'iu',
)

/** The number that is said of a kind counts only those: whatever is named behind them is one more. */
export const withOneBeside = (text: string): string =>
  text.replace(PLUS, '$1$2one about ').replace(BESIDE, (all, before: string, kind: string) => {
    if (!isOnlyMood(`${kind} ones`)) return all
    return `${before}one ${all.endsWith('one ') ? '' : 'about the '}`
  })

const CHOICE = String.raw`(?:,? of your (?:own )?(?:choice|choosing)|,? your (?:choice|pick)| for you to (?:choose|pick)|(?: (?:that|which))? (?:you|u)(?:['’]d| would| think| really)* (?:like|love|choose|pick|prefer|fancy|want|(?:is|are) \p{L}+)(?: best| most| yourself)?)`
const NTH = '(?:second|third|fourth|fifth|sixth|further|extra)'
/** "And maybe a third one you like", "plus another one of your choice", but not "and another one about the sea" */
const OPEN = new RegExp(
  String.raw`(?:\b(?:and|plus)|[&+]) (?:(?:then|also|maybe|perhaps|possibly) )*(?:(?:another(?: one| clip)?|(?:one|1) (?:more|other)|an? ${NTH}(?: one| clip)?)${CHOICE}?|(?:one|something)${CHOICE}|something (?:(?:completely|totally|entirely|very|quite) )?(?:else|different))(?=,? (?:please|pls)\b|\s*(?:$|[.!?;]))`,
  'giu',
)

/** "Two love stories, and something with music" */
const SOMETHING =
  /(?<=(?:\band|\bplus|[,&+]) (?:(?:then|also|maybe|perhaps) )*)something (?:with|about|on) (?=\p{L})/giu

/** Whoever leaves one more to somebody else orders one more. */
export const withOpenOne = (text: string): string =>
  text.replaceAll(OPEN, 'and one more').replaceAll(SOMETHING, 'one about ')
