import { messageLineOf, namesWhole, readingOf, shapeOfPlace } from '../../requests/index.ts'
import { isMade } from '../../runs/brief.ts'
import { arranged } from './clip-set/arranged.ts'
import { presentOf } from './clips-spoken-of/present.ts'
import { wishWith } from './clips-wanted/plan-wanted.ts'
import { clipsInFull } from './clips-wanted/shown/clips-in-full.ts'
import { storiesKnown } from './clips-wanted/there/stories-known.ts'
import { allTogether, type WishAfter } from './each-order.ts'
import type { Facts } from './facts.ts'
import { changedWish } from './message/changed-wish.ts'
import { placesNamed } from './named-clips/named-clips.ts'
import { asChange, newIn } from './open-plan/open-plan.ts'
import { formOf, type Wish } from './wish.ts'

/** "As full clips" */
const AS_FULL = /\bas (?:an? )?(?:full|whole|complete)(?:[ -]length)? (?:clips?|videos?|ones?)\b/gi

/** "The cake back, but the whole story" */
const BACK_WHOLE =
  /^\W*(?<story>[^.!?;,]+?) back,? (?:but |and )?(?:please )?(?<whole>(?:(?:as |with )?(?:the |its )?(?:whole|full|complete) story|in full|whole|uncut))\W*$/iu

const LINK =
  /^(?: (?:story|one|bit|part|clip))?(?:\s*(?:,|&|\band\b|\bplus\b|\balso\b))+\s*(?:the )?$/i

/** The stories that a message lists, where it names nothing else */
function storiesIn(line: string): string[] {
  const { passages } = readingOf(line, { state: 'none' })
  const isList = passages.every(({ mark, start }, at) => {
    const last = passages[at - 1]
    const between = last && line.slice(last.start + last.text.length, start)
    return mark === 'wanted' && (between === undefined || LINK.test(between))
  })
  return isList ? passages.map(({ text }) => text) : []
}

/** "All of them whole again, except the goat": what is there shows all of its stories; nothing where it does, or others are meant */
function ofClipsThere(start: Wish, line: string, facts: Facts): Wish | undefined {
  const latest = changedWish(start, line, facts).latest!
  const stories = storiesKnown(start, facts)
  const entries = clipsInFull(start, latest, stories, facts)
  if (!entries || entries.some(isMade))
    return entries && wishWith(start, entries, stories, asChange(latest), facts)
  // Each earlier version stands where the one stood that goes for it.
  const ids = entries.flatMap(({ projectId, becomes }) => (becomes === 'kept' ? projectId! : []))
  return {
    ...arranged(start, ids, facts),
    latest: { ...latest, acts: ['tool'], isChange: false },
  }
}

/**
 * What a message makes of clips that wants them in full. "The fish story and the letter story in full": one of them may be
 * there in short and stay so, and the other one is new. Each is ordered by itself.
 */
export function wishOfStoriesInFull(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const isOfClips = there.isDone && there.results && formOf(there) === 'clips'
  const told = messageLineOf(text)
  const line = told.replaceAll(AS_FULL, 'in full')
  if (!isOfClips || !namesWhole(line)) return undefined
  const start = { ...there, options: undefined, latest: undefined, isArranged: undefined }
  const { story: missed, whole } = BACK_WHOLE.exec(line)?.groups ?? {}
  // It comes back as it was, and no other clip is meant.
  if (missed && placesNamed(missed, presentOf(there, facts)).length === 0) {
    const next = wishAfter(start, `${missed} back`)
    return next.latest ? { ...next, latest: { ...next.latest, undone: [whole!] } } : next
  }
  // "As a full clip" is said of a new one, and "in full" of any.
  const isOfAny = line === told
  const ofThere = isOfAny ? ofClipsThere(start, line, facts) : undefined
  const stories = storiesIn(line)
  if (ofThere || stories.length < (isOfAny ? 2 : 1)) return ofThere
  const wishes = stories.map((story) =>
    wishAfter(start, `Now ${story} in full, as a clip of its own`),
  )
  // Of clips that are there, "in full" may be said of these.
  if (isOfAny && !wishes.some((next) => newIn(next) > 0)) return undefined
  const latest = changedWish(start, line, facts).latest!
  const plan = allTogether(start, latest, wishes, facts)
  const aspect = latest.said.looks.aspect ?? shapeOfPlace(line, false)
  if (!plan || !aspect || aspect === 'own') return plan
  const clips = plan.clips?.map((clip) => (isMade(clip) ? { ...clip, aspect } : clip))
  return { ...plan, clips }
}
