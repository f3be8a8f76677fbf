import type { ClipStory } from '@kavrix/service-records'
import { clipsJoinedIn } from '@kavrix/service-records'

import {
  doMeet,
  doOverlap,
  type Part,
  rangeOf,
  type Speech,
  speechIn,
  storySaidAround,
  type Stretch,
  withoutPauses,
  wordsWithin,
} from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { Asked } from '../../requests/index.ts'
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

export type Known = { videos: HeardVideo[]; taken: Taken[]; asked: Asked }

/** Whether most of a sentence is said in these parts */
function isToldIn({ words: all }: Speech, sentence: Stretch, shown: Stretch[]): boolean {
  const words = wordsWithin(all, sentence)
  const told = words.filter(({ start, end }) =>
    shown.some((part) => (start + end) / 2 >= part.startMs && (start + end) / 2 < part.endMs),
  )
  return told.length > words.length / 2
}

/** A clip, or one of those that it is put together of */
type Shown = { projectId?: string; parts: Taken[] }

/** What a finished clip shows of the same story: what lies between those that it is put together of belongs to none. */
function partsThere({ projectId, parts }: Shown, taken: Taken[]): Taken[] {
  const shown = projectId ? taken.filter((each) => each.projectId === projectId) : []
  const isLeft = (piece: Part[]): boolean =>
    piece.some((own) => parts.some((part) => doMeet(part, own)))
  return isJoined(shown) ? (clipsJoinedIn(shown).find(isLeft) ?? []) : shown
}

/**
 * All that is said in the story that a clip tells, and what of it the clip says; nothing where it shows more than one film,
 * or nobody speaks
 */
export function storySaidIn(shown: Shown, { videos, taken, asked }: Known) {
  const { parts } = shown
  const { mediaId } = parts[0]!
  const isInOrder = parts.every(
    (part, at) => part.mediaId === mediaId && part.startMs >= (parts[at - 1]?.endMs ?? 0),
  )
  const video = videos.find(({ source }) => source.mediaId === mediaId)
  if (!video || !isInOrder) return undefined
  const speech = speechIn({ videos, barred: [] }, video)
  const there = partsThere(shown, taken)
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
  const story: ClipStory = { sentences, ...(skipped.length > 0 && { skipped }) }
  return { speech, there, around, story }
}
