import {
  type ClipsAfter,
  clipsAfter,
  type KnownStory,
  type Outcome,
  type StoryAfter,
  type Subject,
} from '@kavrix/request-reader'

import { tellingStemsIn } from '../../../../english/words.ts'
import { isLength } from '../../../../requests/index.ts'
import type { Facts } from '../../facts.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { changesPlan, type Latest, wantsOthers, type Wish } from '../../wish.ts'
import { AS_IT_WAS } from '../back/version-meant.ts'
import { withFates, withNamed } from '../named/named-fates.ts'
import { type NamedThere, namedThere } from '../named/named-there.ts'
import { isOnlyOfNew, lengthsOfNew } from '../named/parts-said.ts'
import { withUnspokenPlanned } from '../named/unspoken.ts'
import { isAsBefore } from '../there/as-it-is.ts'
import { knownBy } from '../there/known-stories.ts'
import { isOfExtent } from '../there/planned-clips.ts'
import { isUntold, type Story, thereIn } from '../there/stories-known.ts'
import { asManyAsPlanned, insteadOf, MOST_LACK } from './as-counted.ts'
import { asManyAsGo, furtherCounted, withAllCounted } from './how-many-come.ts'
import { withNamedInstead, withPlaceGiven } from './named-instead.ts'
import { withNamedExchanged } from './others-for-named.ts'
import { withPlanCounted } from './plan-counted.ts'
import { withShapesLeft } from './shapes-left.ts'
import { withStoryCorrected } from './story-corrected.ts'
import { withVersionsBeside } from './versions-beside.ts'
import { withoutLoss } from './without-loss.ts'
import { withoutRefused } from './without-refused.ts'

/** Whoever wants more gets some, and whoever orders anything else gets what is likeliest of it. */
function asOrdered(after: ClipsAfter, latest: Latest, stories: Story[]): ClipsAfter {
  if (!isOrder(latest)) return after
  const isMeant = (other: Outcome): boolean =>
    wantsOthers(latest) ? bringsAny(other, stories) : !isAsBefore(other, stories)
  const other = after.others.find((each) => each.lack < MOST_LACK && isMeant(each))
  if (other) return insteadOf(after, other)
  // Whether there is another one, the film tells.
  const isOfMore = latest.acts.length > 0 && latest.acts.every((act) => act === 'more')
  return isOfMore ? { ...after, added: furtherCounted(latest) ?? 1 } : after
}

/** No plan does these: "could the first two have bigger captions?" */
const BY_HAND = new Set<Subject>(['words', 'captions', 'given', 'title', 'frame', 'sound', 'join'])

/** What the reader takes for an order of clips changes something. */
const isOrder = ({ acts, said }: Latest): boolean =>
  !said.subjects.some((subject) => BY_HAND.has(subject)) &&
  (changesPlan(acts) || said.passages.some(({ mark }) => mark === 'results' || mark === 'kept'))

/** What a message makes of the clips, all of which stay as they are that it doesn't mean */
function clipsNamedAfter(
  text: string,
  before: string[],
  known: KnownStory[],
  stories: Story[],
  named: NamedThere | undefined,
  hasPlan: boolean,
): ClipsAfter {
  if (!named) return clipsAfter(text, before, known, hasPlan)
  const fated = withFates(known, stories, named)
  const after = clipsAfter(text, before, fated, hasPlan)
  const whole = (outcome: Outcome): Outcome => withNamed(outcome, stories, named)
  return {
    ...whole(after),
    others: after.others.map((other) => ({ ...whole(other), lack: other.lack })),
  }
}

/** A length that somebody says of a further clip is that of the one that comes. */
function withLengthOfNew(after: ClipsAfter, { said }: Latest, stories: Story[]): ClipsAfter {
  const step = isOnlyOfNew(said) ? said.looks.length : undefined
  const ofStep = step && (step === 'less' ? 'shorter' : 'longer')
  const extent = lengthsOfNew(said).length > 0 ? 'lasting' : ofStep
  if (!extent) return after
  const isNew = (story: StoryAfter, at: number): boolean =>
    (story.extent === 'same' || isOnlyOfNew(said)) &&
    story.shapes.length > 0 &&
    isUntold(stories[at]!)
  return {
    ...after,
    stories: after.stories.map((story, at) => (isNew(story, at) ? { ...story, extent } : story)),
  }
}

/**
 * What a network makes of a message; what an order says in full holds for a clip that an open plan already cuts.
 * Nothing while it is being looked for what the message speaks of.
 */
export function afterMessage(
  wish: Wish,
  latest: Latest,
  stories: Story[],
  facts: Facts,
): ClipsAfter | undefined {
  const named = namedThere(wish, latest, facts)
  const text = named?.left ?? latest.text
  const before = wish.talk?.texts ?? []
  const heard = knownBy(stories, text, before, facts)
  if (!heard) return undefined
  const isCorrection = !wish.isDone && thereIn(wish) !== undefined && !named
  const known = isCorrection ? withUnspokenPlanned(heard, latest.said) : heard
  const corrected = thereIn(wish) ? undefined : withStoryCorrected(latest, stories, facts)
  if (corrected) return { ...corrected, others: [] }
  const read = clipsNamedAfter(text, before, known, stories, named, !wish.isDone)
  const found = withoutRefused(withShapesLeft(read, latest, stories), stories, latest.said)
  const likeliest = wish.isDone ? withoutLoss(found, latest, stories) : found
  const meant = isAsBefore(likeliest, stories) ? asOrdered(likeliest, latest, stories) : likeliest
  const ordered = wish.isDone ? withNamedExchanged(meant, wish, latest, stories, facts) : meant
  // Of an open plan, nobody can tell whether they are counted beside those that it has.
  const after = wish.isDone
    ? withLengthOfNew(
        withoutGone(
          asManyAsGo(
            withAllCounted(withVersionsBeside(ordered, latest.said.text, stories), latest, stories),
            latest,
            stories,
          ),
          latest,
          text,
          stories,
        ),
        latest,
        stories,
      )
    : withLengthOfNew(
        withNamedInstead(
          withPlaceGiven(
            asManyAsPlanned(
              thereIn(wish) ? ordered : withPlanCounted(ordered, latest, stories),
              latest.said,
              stories,
            ),
            stories,
            latest.said,
          ),
          stories,
          latest.said,
        ),
        latest,
        stories,
      )
  if (named || !after.stories.some(({ extent }) => extent === 'planned')) return after
  const withoutPlan = known.map((each) => ({ ...each, planned: each.there, isPlannedCut: false }))
  const alone = clipsAfter(text, [], withoutPlan, false)
  const isOfLength = latest.said.looks.length ?? latest.said.passages.find(isLength)
  const inFull = (story: StoryAfter, at: number): StoryAfter => {
    const own = alone.stories[at]!
    // "And the goat in square as well" gives it no length that others have.
    if (!isOfLength && story.extent === 'lasting') return { ...story, extent: own.extent }
    return story.extent === 'planned' && isOfExtent(own) ? { ...story, extent: own.extent } : story
  }
  return { ...after, stories: after.stories.map(inFull) }
}

const RESTORING = new RegExp(String.raw`${AS_IT_WAS}|\blike before\b`, 'i')
const RETURNING = /\b(?:back|again|after all|undo|missing|restore\w*|where(?:['’]s| is))\b/i

const isGone = ({ clips, former }: Story): boolean => clips.length === 0 && former.length > 0

/** Whether somebody may want a clip again that went: they say so, or name what it shows */
const mayBringGone = ({ said }: Latest, text: string): boolean =>
  !RESTORING.test(text) &&
  (RETURNING.test(text) ||
    said.subjects.includes('back') ||
    said.passages.some(({ mark }) => mark === 'wanted' || mark === 'further'))

const WANTING = /\b(?:too|also|as well|please|pls|add|want|need|like)\b/i

/** "The wasps too please", of a clip that went, where none that is there tells of them */
function isNamed({ known }: Story, text: string, stories: Story[]): boolean {
  if (!WANTING.test(text)) return false
  const there = stories.filter(({ clips }) => clips.length > 0)
  const told = there.flatMap((each) =>
    tellingStemsIn(`${each.known.topic ?? ''} ${each.known.said}`),
  )
  const own = tellingStemsIn(`${known.topic ?? ''} ${known.said}`)
  return tellingIn(text).some((stem) => own.includes(stem) && !told.includes(stem))
}

/**
 * A clip that went stays away unless somebody speaks of it, and "put that one back how it was" speaks of the one that
 * has changed last.
 */
function withoutGone(
  after: ClipsAfter,
  latest: Latest,
  text: string,
  stories: Story[],
): ClipsAfter {
  const bringsGone = after.stories.some(
    ({ shapes }, at) => shapes.length > 0 && isGone(stories[at]!),
  )
  if (!bringsGone || mayBringGone(latest, text)) return after
  const hasChanged = ({ clips, former, known }: Story): boolean =>
    RESTORING.test(text) && known.isNewest === true && clips.length > 0 && former.length > 0
  if (RESTORING.test(text) && !stories.some(hasChanged)) return after
  const staying = after.stories.map((story, at): StoryAfter => {
    if (isGone(stories[at]!))
      return isNamed(stories[at]!, text, stories) ? story : { ...story, shapes: [] }
    return hasChanged(stories[at]!) ? { ...story, extent: 'before' } : story
  })
  return { ...after, stories: staying }
}

const bringsAny = ({ stories: after, added }: Outcome, stories: Story[]): boolean =>
  added > 0 || after.some(({ shapes }, at) => shapes.length > 0 && isUntold(stories[at]!))
