import {
  firstOrderOf,
  type Form,
  messageLineOf,
  namesWhole,
  readingOf,
} from '../../requests/index.ts'
import type { Facts } from './facts.ts'
import { formOf, type Wish } from './wish.ts'

/** "…, and a short teaser", "plus I'd like one summary", but not "and make a teaser" of what was named */
const NEXT_ONE =
  /[,;.!?]?\s+(?:and|plus|also|as well as|&)\s+(?:(?:also|then|finally|maybe|i|we|i['’]d|we['’]d|would|like|need|want)\s+)*(?=(?:an?|one|1)\b)/gi
const SENTENCES = /(?<=[.!?])\s+/
const SENTENCE_END = /[.!?](?=\s|$)/

const KIND = String.raw`(?:(?:short|little) )?(?:teaser|trailer|summary|recap)`
const LATER = String.raw`(?:for |until |till )?(?:later|afterwards|another (?:time|day)|the end|last)`
/** "Leave the teaser for later", "no trailer", "the summary can wait", but not "no teaser about the dog" */
const PUT_OFF = new RegExp(
  String.raw`(?:\b(?:leave|keep|save|postpone|do|make) (?:the|that|this) ${KIND} ${LATER}|` +
    String.raw`\b(?:forget(?: about)?|skip|drop|scrap|cancel|leave out|no|not an?|not the|without an?|instead of (?:an?|the)|rather than an?|(?:i |we )?(?:don['’]?t|do not) (?:want|need) (?:an?|the|any)) (?:the |that |this )?${KIND}|` +
    String.raw`\b(?:the|that|this) ${KIND} (?:can|may|could|has to|must) (?:wait|come ${LATER}))` +
    String.raw`(?: for now| now| yet| at all| please)*(?=\s*(?:$|[.,;:!–]|\b(?:and|but|then|first|just)\b))[.,;:!–]*(?:\s*\b(?:and|but|then|just|first)\b)*`,
  'i',
)

const ordersClips = (text: string): boolean => {
  const { form = 'clips', about, count } = firstOrderOf(text)
  return form === 'clips' && (about.length > 0 || count !== undefined)
}
/** "One clip with the best of her, and a short teaser" */
const ordersSummary = (text: string): boolean => firstOrderOf(text).form === 'summary'

const CLIP = /\b(?:clips?|shorts|reels?)\b/i

/** What a message orders of clips, and what of another kind, in its own words */
type Parted = { clips: string; beside?: Form; order?: string }

/** What a message orders of clips, and what of another kind stands beside it */
function besideClips(text: string): Parted | undefined {
  return [...text.matchAll(NEXT_ONE)]
    .map(({ 0: link, index }): Parted | undefined => {
      const [clips, next] = [text.slice(0, index), text.slice(index + link.length)]
      const end = SENTENCE_END.exec(next)?.index ?? next.length
      const order = next.slice(0, end)
      const { form } = firstOrderOf(order)
      const isFirst = ordersClips(clips) || (form === 'teaser' && ordersSummary(clips))
      if (!form || form === 'clips' || !isFirst) return undefined
      return { clips: `${clips}${next.slice(end)}`, beside: form, order }
    })
    .findLast((each) => each !== undefined)
}

export const isPutOff = (text: string): boolean => PUT_OFF.test(text)

function insteadOfOther(text: string): Parted | undefined {
  const clips = text.replace(PUT_OFF, '').trim()
  return clips !== text.trim() && ordersClips(clips) ? { clips } : undefined
}

/** Once a teaser or a summary is made, it is a clip like all others. */
export const asClips = (there: Wish): Wish => ({
  ...there,
  goal: 'CLIPS',
  request: '',
  count: there.results!.projectIds.length,
})

/**
 * "Now the fish story in full, beside the teaser": once a teaser or a summary is made, it is a clip beside which others
 * come, and which may stay beside a longer one of its story. Nothing where a message may want another one of that kind.
 */
function besideTeaser(there: Wish, line: string): Wish | undefined {
  const form = formOf(there)
  if (!there.isDone || !there.results || (form !== 'teaser' && form !== 'summary')) return undefined
  const isOfClips = (sentence: string): boolean => {
    const { acts } = readingOf(sentence, { state: 'made', form, count: 1 })
    const isNew = acts.includes('more') || firstOrderOf(sentence).about.length > 1
    return isNew && (CLIP.test(sentence) || namesWhole(sentence)) && ordersClips(sentence)
  }
  return line.split(SENTENCES).some(isOfClips) ? asClips(there) : undefined
}

/**
 * "The fish story, and a short teaser" are two clips. "Leave the teaser for later, and make the fish story", "the fish
 * story, and a summary": a plan is of one kind, so the clips come first, as if nothing else had been ordered. Nothing where
 * a message orders no clips beside it.
 */
export function withClipsFirst(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish,
): Wish | undefined {
  const line = messageLineOf(text)
  const clips = besideTeaser(earlier, line)
  if (clips) return wishAfter(clips, text)
  if (earlier.isDone || earlier.baseProject || formOf(earlier) === 'clips') return undefined
  const parted = besideClips(line) ?? insteadOfOther(line)
  if (!parted) return undefined
  const { before, links, goal } = earlier
  const there = before?.isDone ? before : { request: '', links }
  const start = { ...there, off: goal && earlier }
  if (goal && parted.beside && parted.beside !== 'edit') return wishAfter(start, text)
  const next = wishAfter(start, parted.clips)
  const form = formOf(next)
  if (!next.latest || (form !== 'clips' && form !== 'summary')) return undefined
  return parted.beside ? { ...next, latest: { ...next.latest, beside: parted.beside } } : next
}
