import { messageLineOf, readingOf, withKeptSaid } from '../../requests/index.ts'
import { PROJECT_HEADER } from '../conversation/latest-text.ts'
import { wishOfLinesExchanged } from './clip-cuts/lines-exchanged.ts'
import { sameCut } from './clip-cuts/same-cut.ts'
import { withSentencesDone } from './clip-cuts/sentences-done.ts'
import { undone } from './clip-set/arranged.ts'
import { withStaying } from './clip-set/clips-staying.ts'
import { clipsKeptAfterAll } from './clip-set/kept-after-all.ts'
import { withLastCorrected } from './clip-set/last-corrected.ts'
import { withAllMeant, withOnlyMeant } from './clip-set/only-meant.ts'
import { TAKING_OUT, wishOfSomeGoing } from './clip-set/some-going.ts'
import { withOwnWorkKept } from './clip-set/work-kept.ts'
import { withNamesTaken, withTitlesGiven } from './clip-titles/given-titles.ts'
import { withClipsFirst } from './clips-first.ts'
import { presentOf } from './clips-spoken-of/present.ts'
import { wishOfEachThenOne } from './clips-together/each-then-one.ts'
import {
  togetherOfChosen,
  wishOfListed,
  wishTogether,
} from './clips-together/listed/listed-wish.ts'
import { orderedAnew } from './clips-together/listed/ordered-anew.ts'
import { wishOfStoriesTogether } from './clips-together/stories-together.ts'
import { wishOfChosenBack, wishOfClips } from './clips-wanted/clips-wanted.ts'
import { wishOfFirstClips } from './clips-wanted/first-clips.ts'
import { withShapeUnsaid } from './clips-wanted/shown/shape-unsaid.ts'
import { thereIn } from './clips-wanted/there/stories-known.ts'
import { wishOfEach } from './each-order.ts'
import type { Facts } from './facts.ts'
import { withFilmsOfReplaced } from './films-meant/films-of-replaced.ts'
import { wishOfFilm, wishOfFilmList } from './films-meant/wish-of-films.ts'
import { orderForChosen } from './finished-clips/order-again.ts'
import { wishOfJoinedChanged } from './joined-clips/joined-changed.ts'
import { wishOfPartsAsClips } from './joined-clips/parts-as-clips.ts'
import { wishOfSummaryChanged } from './joined-clips/summary-changed.ts'
import { withoutLoss } from './joined-clips/without-loss.ts'
import { firstWishOf } from './message/first-wish.ts'
import { inPlainWords } from './message/in-plain-words.ts'
import { withItemsApart } from './message/items-apart.ts'
import { wishOfItems } from './message/looks-of-items.ts'
import { withMindChanged } from './message/mind-changed.ts'
import { withDescribed } from './named-clips/clips-described.ts'
import { withStoriesDescribed } from './named-clips/stories-described.ts'
import { isSettled } from './offer.ts'
import { clipsChosen, isOfClip, saidAtIn, withNumbers } from './offers/chosen-clips.ts'
import { wishOfAnswer } from './offers/clips-answered.ts'
import { placeOffered } from './offers/offered-parts.ts'
import { offersTaken } from './offers/offers-taken.ts'
import { messageMeant } from './offers/spoken-of.ts'
import { sameAgain } from './once-more.ts'
import { withMissedKept } from './open-plan/clips-missed.ts'
import { withMissedDone } from './open-plan/missed-orders.ts'
import { withNewShaped } from './open-plan/new-shaped.ts'
import { wishOfNewLater, wishOfNewShapes } from './open-plan/new-shapes-apart.ts'
import { ofNoPlan, withNothingNew } from './open-plan/nothing-new.ts'
import { wishBesideOld, withOldKept } from './open-plan/old-ones.ts'
import { withPlannedNumbered } from './open-plan/planned-numbered.ts'
import { withShapeForgotten } from './open-plan/shape-forgotten.ts'
import { wishOfAlone } from './open-plan/standing-alone.ts'
import { asLeft, presentIn, withMessage } from './order-wish.ts'
import { withOtherKindLater } from './other-kind.ts'
import { ofOthersNamed, orderedBesideOpen, wishAboutProject, wishOfAll } from './project-wish.ts'
import { withOrderKept } from './sequence/order-kept.ts'
import { withSequence } from './sequence/with-sequence.ts'
import { wishOfStoriesInFull } from './stories-in-full.ts'
import { asToldOfClips } from './told-of-clips.ts'
import { withLetIn } from './told-stories/told-clips.ts'
import { formOf, type Wish } from './wish.ts'

/** "One more about the sea" answers no question about a part of the film. */
function isOrder(text: string, { before }: Wish, facts: Facts): boolean {
  const { passages } = readingOf(
    messageLineOf(text),
    before ? presentOf(before, facts).present : { state: 'none' },
  )
  return passages.some(({ mark }) => /^(?:further|results|kept)$/.test(mark))
}

/** With what was written since clips were made last, and which there were then */
function withTalk(next: Wish, { talk, ...wish }: Wish, written: string): Wish {
  const there = wish.isDone ? wish : wish.before
  const from = talk?.from ?? there?.results?.projectIds ?? []
  return { ...next, talk: { texts: [...(talk?.texts ?? []), written].slice(-2), from } }
}

/** With clips called by their numbers that a message quotes, or tells by their measures */
const withClipsNumbered = (text: string, there: Wish, facts: Facts): string =>
  withDescribed(withNumbers(text, there.results!), there.results!, presentOf(there, facts).present)

/** What a message makes of clips, where it speaks of these and answers no question */
function ofClips({ options = [], ...open }: Wish, written: string, facts: Facts): Wish | undefined {
  const earlier = asLeft({ ...open, latest: undefined, wantsColor: false })
  const isChosen = open.order !== undefined && clipsChosen(written, options).length > 0
  const isAnswer = options.length > 0 && (open.open === 'asked' || isChosen)
  const isOfOthers = PROJECT_HEADER.test(written) || open.baseProject || open.newFilms?.length
  if (isAnswer || isOfOthers || earlier.open) return undefined
  if (!earlier.goal) return wishOfFirstClips(earlier, written, facts)
  const there = earlier.isDone ? earlier : earlier.before
  const text = there?.results ? withClipsNumbered(written, there, facts) : written
  const wish = { ...earlier, isArranged: undefined }
  const line = withKeptSaid(messageLineOf(text))
  return wishTogether(wish, line, facts) ?? wishOfClips(wish, line, facts)
}

/** What somebody meant who chooses one of the other ways to take their message */
function otherWay({ ways, options }: Wish, written: string, facts: Facts): Wish | undefined {
  const { way } = options?.find(({ reply }) => reply === written) ?? {}
  if (!ways || !way) return undefined
  const { from, text } = ways
  const next = wishOfClips(from, text, facts, way)
  const told = next && withTalk(next, from, text)
  return told && withTalk(told, told, written)
}

/** A message that answers no question, with the stories that it describes and no clip shows */
function withOthersDescribed(there: Wish, text: string, facts: Facts): string {
  const isOfClips = there.isDone && there.results && formOf(there) === 'clips'
  const isAnswer = there.options?.some(({ reply }) => reply === text)
  return isOfClips && !isAnswer ? withStoriesDescribed(text, there, facts) : text
}

export function withText({ placings: _done, ...open }: Wish, said: string, facts: Facts): Wish {
  const whole = (there: Wish, order: string): Wish => withText(there, order, facts)
  const kept = withOrderKept({ ...open, titled: undefined }, said, facts, whole)
  if (kept) return kept
  const plain = inPlainWords(said, open, facts)
  const { plan: earlier, message } = orderedAnew(open, plain)
  const given = { ...earlier, titled: undefined, arrangedBy: undefined }
  // No word of a title is an order, whoever else reads the message.
  const named = withNamesTaken(given, message, facts, (rest) => withText(open, rest, facts))
  if (named) return withTalk(named, earlier, message)
  const there = thereIn(earlier) ?? earlier
  const listed = withItemsApart(message, !thereIn(earlier))
  const meant = there.goal ? withMindChanged(listed, presentOf(there, facts).present) : listed
  const written = withPlannedNumbered(withOthersDescribed(earlier, meant, facts), earlier)
  if (message && !written) return withNothingNew(given, facts)
  const wishAfter = (there: Wish, order: string): Wish => withOwnText(there, order, facts)
  const read = (said: string): Wish => {
    const { wish, text } = ofOthersNamed(given, said, facts) ?? { wish: given, text: said }
    const next = withStaying(wish, wishAfter(wish, text), text, facts, wishAfter)
    const own = withFilmsOfReplaced(withOwnWorkKept(wish, next, facts), facts)
    return withShapeUnsaid(wish, own, text, facts)
  }
  const changed =
    wishOfEachThenOne(given, message, whole) ??
    withSequence(given, message, facts, whole, true) ??
    wishOfPartsAsClips(given, message, facts) ??
    wishOfJoinedChanged(given, message, facts, whole) ??
    wishOfSummaryChanged(given, message, facts, whole) ??
    wishOfListed(given, message, facts, whole)
  if (changed) return withTalk(changed, earlier, message)
  const inOrder =
    withSequence(given, message, facts, whole) ?? orderedBesideOpen(given, message, facts, whole)
  if (inOrder) return withTalk(inOrder, earlier, message)
  const next =
    withLastCorrected(earlier, written, facts, wishAfter) ??
    withTitlesGiven(given, written, facts, read) ??
    read(written)
  return withoutLoss(given, next, message, facts)
}

function withOwnText({ ways, saidOfCut, ...earlier }: Wish, text: string, facts: Facts): Wish {
  const meant = withMissedKept(earlier, text, facts)
  const said = sameCut({ ...earlier, saidOfCut }, meant, facts)
  const written = asToldOfClips(earlier, said, facts)
  const again = sameAgain(earlier, written, facts)
  if (again) return again
  const back = undone(earlier, written, facts)
  if (back) return back
  const other = otherWay({ ...earlier, ways }, written, facts)
  if (other) return other
  const wishAfter = (there: Wish, order: string): Wish => withOwnText(there, order, facts)
  const off = ofNoPlan(earlier, written, facts, wishAfter)
  if (off) return off
  const withOld =
    withOldKept(earlier, written, facts) ??
    withShapeForgotten(earlier, written, facts) ??
    withNewShaped(earlier, written, facts)
  if (withOld) return withTalk(withOld, earlier, written)
  const keptAgain =
    clipsKeptAfterAll(earlier, written, facts) ?? wishOfAlone(earlier, written, facts)
  if (keptAgain) return withTalk(keptAgain, earlier, written)
  const isOfProject = PROJECT_HEADER.test(written)
  const someGoing = isOfProject ? undefined : wishOfSomeGoing(earlier, written, facts)
  if (someGoing) return withTalk(someGoing, earlier, TAKING_OUT)
  const own = isOfProject
    ? undefined
    : (wishOfAnswer(earlier, written, facts, wishAfter) ??
      wishOfFilmList(earlier, written, facts, wishAfter) ??
      wishOfStoriesTogether(earlier, written, facts, wishAfter) ??
      withOtherKindLater(earlier, written, facts, wishAfter) ??
      withClipsFirst(earlier, written, facts, wishAfter) ??
      wishOfStoriesInFull(earlier, written, facts, wishAfter) ??
      wishOfNewShapes(earlier, written, facts, wishAfter) ??
      wishOfNewLater(earlier, written, facts, wishAfter) ??
      wishOfItems(earlier, written, facts, wishAfter) ??
      wishBesideOld(earlier, written, facts, wishAfter) ??
      withMissedDone(earlier, written, facts, wishAfter) ??
      wishOfLinesExchanged(earlier, written, facts, wishAfter) ??
      wishOfEach(earlier, written, facts, wishAfter) ??
      wishOfFilm(earlier, written, facts, wishAfter))
  if (own) return withTalk(own, earlier, written)
  // Whoever chooses none of these answers no question.
  const wish = { ...earlier, options: earlier.options?.filter((each) => !isSettled(each)) }
  const known = ofClips(wish, written, facts)
  const next = known ? withSentencesDone(wish, known, facts) : withOtherText(wish, written, facts)
  // Whoever has answered which clips they mean is not asked again.
  const isAnswer = clipsChosen(written, (wish.options ?? []).filter(isOfClip)).length > 0
  const settled = isAnswer ? next : withOnlyMeant(wish, next, written, facts)
  if (isOfProject) return withTalk(settled, wish, written)
  return withTalk(withAllMeant(wish, settled, written, facts), wish, written)
}

function withOtherText({ options = [], ...wish }: Wish, written: string, facts: Facts): Wish {
  const header = PROJECT_HEADER.exec(written)
  const offers = { latest: options, all: wish.offered ?? [] }
  const taken = header || wish.goal ? undefined : offersTaken(written, offers, facts)
  if (taken) return { ...firstWishOf(wish, taken.text, facts), shows: taken.shows }
  const meantText = header
    ? written
    : messageMeant(written, { ...wish, options }, presentIn(wish, facts))
  const text = wish.isDone && wish.results ? withClipsNumbered(meantText, wish, facts) : meantText
  const meant = header ? wish : wishOfAll(wish, text, facts)
  const earlier: Wish = {
    ...meant,
    wantsColor: false,
    latest: undefined,
    isArranged: undefined,
    isNamingGone: undefined,
  }
  const there = earlier.open ? earlier.before : earlier
  const places = clipsChosen(written, options, saidAtIn(there, wish.latest?.gone, facts))
  const chosen =
    places.length > 0 &&
    (togetherOfChosen(earlier, places, facts) ??
      wishOfChosenBack(earlier, places, facts) ??
      orderForChosen(earlier, places, facts))
  if (chosen) return chosen
  if (header) return wishAboutProject(earlier, header, text.slice(header[0].length), facts)
  // Nothing was planned yet of what a question about clips leaves open.
  const isOfOthers =
    options.some(isOfClip) || (options.some(placeOffered) && isOrder(text, earlier, facts))
  const spokenTo = (isOfOthers && earlier.open && earlier.before) || earlier
  return withLetIn(withMessage(spokenTo, text, facts, written), earlier, facts)
}
