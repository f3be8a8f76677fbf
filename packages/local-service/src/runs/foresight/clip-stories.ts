import {
  type ClipStory,
  clipsJoinedIn,
  firstNameIn,
  type ForeseenResult,
  joinedFor,
  placesJoined,
} from '@kavrix/service-records'

import {
  doOverlap,
  type Part,
  rangeOf,
  type Speech,
  speechIn,
  stayingIn,
  storySaidAround,
  type Stretch,
  titlesBySentence,
  titlesShowing,
  withoutPauses,
  wordsWithin,
} from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { Asked } from '../../requests/index.ts'
import type { Brief, JoinedClip } from '../brief.ts'
import { uncounted } from '../clips/counted-titles.ts'
import { isSaid } from '../clips/exact-clips.ts'
import { pauseMsOf } from '../film/tidying.ts'
import { isJoined, type Taken, toldPartsOf } from '../record/taken.ts'

type Sentence = ClipStory['sentences'][number]

/** What lies between stretches that follow one another */
const gapsBetween = (stretches: Stretch[]): Stretch[] =>
  stretches
    .slice(1)
    .map(({ startMs }, at) => ({ startMs: stretches[at]!.endMs, endMs: startMs }))
    .filter(({ startMs, endMs }) => endMs > startMs)

/** Sentences that follow one another, each time from the first to the last of them */
function runsOf(sentences: Sentence[], isIn: (sentence: Sentence) => boolean): Sentence[][] {
  return sentences.reduce<Sentence[][]>((runs, sentence, at) => {
    if (!isIn(sentence)) return runs
    if (at > 0 && isIn(sentences[at - 1]!)) runs.at(-1)!.push(sentence)
    else runs.push([sentence])
    return runs
  }, [])
}

const rangeIn = (run: Sentence[]): Stretch => ({
  startMs: run[0]!.startMs,
  endMs: run.at(-1)!.endMs,
})

/** A clip that tells the same sentences again begins and ends just where it did. */
function fitted(sentences: Sentence[], key: 'isSaid' | 'wasSaid', parts: Stretch[]): Sentence[] {
  const runs = runsOf(sentences, (each) => each[key] === true)
  const edges = new Map<Sentence, Partial<Stretch>>()
  for (const run of runs) {
    const own = parts.filter((part) => doOverlap(part, rangeIn(run)))
    const [first, last] = [run[0]!, run.at(-1)!]
    edges.set(first, { startMs: own[0]!.startMs })
    edges.set(last, { ...edges.get(last), endMs: own.at(-1)!.endMs })
  }
  return sentences.map((each) => ({ ...each, ...edges.get(each) }))
}

/** The pauses that no clip shows: those that this one lacks, and in what it doesn't tell, all that are as long */
function skippedIn(
  { words }: Speech,
  sentences: Sentence[],
  parts: Stretch[],
  pauseMs: number,
): Stretch[] {
  const runs = runsOf(sentences, ({ isSaid }) => isSaid).map(rangeIn)
  const own = runs.flatMap((run) => gapsBetween(parts.filter((part) => doOverlap(part, run))))
  if (pauseMs === Infinity) return own
  const story = rangeIn(sentences)
  const others = gapsBetween(withoutPauses(story, wordsWithin(words, story), undefined, pauseMs))
  const isElsewhere = (gap: Stretch): boolean => !runs.some((run) => doOverlap(run, gap))
  return [...own, ...others.filter(isElsewhere)].toSorted(
    (one, other) => one.startMs - other.startMs,
  )
}

type Known = { videos: HeardVideo[]; taken: Taken[]; asked: Asked }

/** Whether most of a sentence is said in these parts */
function isToldIn({ words: all }: Speech, sentence: Stretch, shown: Stretch[]): boolean {
  const words = wordsWithin(all, sentence)
  const told = words.filter(({ start, end }) =>
    shown.some((part) => (start + end) / 2 >= part.startMs && (start + end) / 2 < part.endMs),
  )
  return told.length > words.length / 2
}

/** All that is said in a clip that is put together of these, or was before */
function saidTogether(
  { title, projectId, parts }: ForeseenResult,
  { videos, taken }: Known,
  joins: JoinedClip[] = [],
): ClipStory | undefined {
  const clips = clipsJoinedIn(parts)
  const speeches = clips.map(([first]) => {
    const video = videos.find(({ source }) => source.mediaId === first!.mediaId)
    return video && speechIn({ videos, barred: [] }, video)
  })
  // One that was put together before gives clips that have no names of their own.
  const titles = placesJoined(joins).flatMap((places, at) =>
    places.map(() => (places.length === 1 ? joins[at]!.title : '')),
  )
  const names = clips.map((own, clip) => {
    const speech = speeches[clip]
    const before = titles[clip] || (clip === 0 && firstNameIn(title))
    return before || (speech && titlesShowing(speech, toldPartsOf(own))[0]) || ''
  })
  const sentences = clips.flatMap((own, clip): Sentence[] => {
    const speech = speeches[clip]
    if (!speech) return []
    return storySaidAround(speech, toldPartsOf(own))
      .filter((sentence) => isToldIn(speech, sentence, own))
      .map((sentence) => ({
        ...rangeOf([sentence], speech),
        text: sentence.text,
        isSaid: true,
        ...(projectId && { wasSaid: true }),
        clip,
      }))
  })
  if (sentences.length === 0) return undefined
  const shown = taken
    .filter((each) => projectId && each.projectId === projectId)
    .map(({ mediaId, startMs, endMs }) => ({ mediaId, startMs, endMs }))
  return { sentences, whole: parts, names, ...(shown.length > 0 && { shown }) }
}

/** The story of a clip with what it says of it; nothing where it shows more than one film, or nobody speaks */
function storyOf(
  { title, projectId, parts }: ForeseenResult,
  { videos, taken, asked }: Known,
): ClipStory | undefined {
  const { mediaId } = parts[0]!
  const isInOrder = parts.every(
    (part, at) => part.mediaId === mediaId && part.startMs >= (parts[at - 1]?.endMs ?? 0),
  )
  const video = videos.find(({ source }) => source.mediaId === mediaId)
  if (!video || !isInOrder) return undefined
  const speech = speechIn({ videos, barred: [] }, video)
  const shown = projectId ? taken.filter((each) => each.projectId === projectId) : []
  const isLeft = (piece: Part[]): boolean =>
    piece.some((own) => parts.some((part) => part.mediaId === own.mediaId && doOverlap(part, own)))
  // What lay between the clips that one was put together of belongs to none of them.
  const there: Part[] = isJoined(shown) ? (clipsJoinedIn(shown).find(isLeft) ?? []) : shown
  const around = storySaidAround(speech, [...toldPartsOf(parts), ...toldPartsOf(there)])
  const heard = around.map((sentence): Sentence => ({
    ...rangeOf([sentence], speech),
    text: sentence.text,
    isSaid: isToldIn(speech, sentence, parts),
    ...(there.length > 0 && { wasSaid: isToldIn(speech, sentence, there) }),
  }))
  if (!heard.some((sentence) => sentence.isSaid)) return undefined
  const sentences = fitted(fitted(heard, 'wasSaid', there), 'isSaid', parts)
  const skipped = skippedIn(speech, sentences, parts, pauseMsOf(asked))
  const ranked = titlesBySentence(around)
  const name = uncounted(title)!
  const byItself = there.length > 0 ? titlesShowing(speech, toldPartsOf(there))[0] : name
  const isChosen = name !== byItself || !ranked.some(({ text }) => text === name)
  const chosen = { text: title, sentence: heard.findIndex(({ text }) => isSaid(name, text)) }
  const titles = isChosen ? [chosen, ...ranked.filter(({ text }) => text !== name)] : ranked
  return {
    sentences,
    ...(skipped.length > 0 && { skipped }),
    // Whoever has called it otherwise wants to keep that.
    ...(titles.length > 0 && titles[0]!.sentence >= 0 && { titles }),
  }
}

/** What is said in a clip, so that anybody may have it shorter by a click */
function withStaying(story?: ClipStory): ClipStory | undefined {
  if (!story) return undefined
  const stories = Map.groupBy(story.sentences, ({ clip }) => clip)
  const sentences = [...stories.values()].flatMap((own) => {
    const said = own.map(({ text, startMs, endMs }) => ({ text, lengthMs: endMs - startMs }))
    const staying = stayingIn(said)
    return own.map((each, at) => ({ ...each, stays: staying[at] }))
  })
  return { ...story, sentences }
}

type Listed = Pick<Brief, 'clips' | 'results' | 'others' | 'joining' | 'further'>

/** What a card lists, each with its story and known by its place, whatever is chosen of that */
export function withStories<Plan extends Listed>(plan: Plan, known: Known): Plan {
  let count = 0
  const told = (result: ForeseenResult): ForeseenResult => ({
    ...result,
    id: String(++count),
    story: withStaying(
      isJoined(result.parts)
        ? saidTogether(result, known, joinedFor(plan, result))
        : storyOf(result, known),
    ),
  })
  const { results, others, joining, further } = plan
  return {
    ...plan,
    results: results?.map(told),
    others: others?.map(told),
    joining: joining?.map(told),
    further: further?.map(told),
  }
}
