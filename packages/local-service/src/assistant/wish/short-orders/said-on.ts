const NAME = String.raw`(?:the|that|this|my) [\p{L}'’-]+(?: (?:one|clip|story|video))?`
/** "I want the goat back. Instead of the dress" */
const INSTEAD = new RegExp(
  String.raw`[.!?…]+\s+(?:and |but )?(?=(?:instead|in place) of ${NAME}(?: (?:please|pls))?\W*(?:$|[.!?]\s))`,
  'giu',
)
/** "What about the goat one without the song", but not "what's the price without captions" */
const WITHOUT = new RegExp(
  String.raw`\bwhat(?:['’]?s| about| is) (?=the (?:[\p{L}'’-]+ ){1,3}(?:one|clip|video) (?:without|w\/o)\b)`,
  'giu',
)

/** An order whose end stands behind a full stop, or that is put as a question, as anybody would write it out */
export const withSaidOn = (text: string): string =>
  text.replaceAll(INSTEAD, ' ').replaceAll(WITHOUT, '')
