/*
 * Works out a transcript for each video asset from the captions made for it, and tests or moves a
 * caption's words against it. Lists are weighted by how many captions use them, then the words
 * compete for each time slot. Word times count as source time unless `isShifted` says otherwise,
 * in which case `shiftedWordsOf` converts them.
 */
import { type CaptionWord, deepEqual } from '@kavrix/editor-document'

import { mostCommon, type Vote } from './most-common.ts'
import type { Candidate } from './read-candidate.ts'

/** For each video asset, the words that most of its own captions agree on. */
export function transcriptsOf(captions: readonly Candidate[]): Map<string, CaptionWord[]> {
  const usesByAsset = new Map<string, Map<CaptionWord[], number>>()
  for (const { video, words, borrowed } of captions) {
    if (borrowed) continue
    const uses = usesByAsset.get(video.video.assetId) ?? new Map<CaptionWord[], number>()
    // Keyed by the array itself, so cuts that share one list add weight to it instead of being
    // compared word by word.
    usesByAsset.set(video.video.assetId, uses.set(words, (uses.get(words) ?? 0) + 1))
  }
  return new Map([...usesByAsset].map(([assetId, uses]) => [assetId, agreedWordsOf(uses)]))
}

function agreedWordsOf(uses: ReadonlyMap<CaptionWord[], number>): CaptionWord[] {
  const votesByTime = new Map<string, Vote<CaptionWord>[]>()
  for (const [words, weight] of uses) {
    for (const value of words) {
      // Only words with exactly the same start and end compete. If a list used three times says
      // "Hi" in a slot and a list used once says "Hey", "Hi" wins 3 to 1; a word one tick off
      // keeps its own slot.
      const time = `${value.startTicks}:${value.endTicks}`
      const votes = votesByTime.get(time)
      if (votes) votes.push({ value, weight })
      else votesByTime.set(time, [{ value, weight }])
    }
  }
  const words = [...votesByTime.values()].map(mostCommon)
  return words.sort((one, other) => one.startTicks - other.startTicks)
}

/** Whether the words must be moved into the source time of the caption's video. */
export function isShifted({ wordOffset, video }: Candidate): boolean {
  return wordOffset !== 0 || (video.speed ?? 1) !== 1
}

export function shiftedWordsOf({ words, from, to, wordOffset, video }: Candidate): CaptionWord[] {
  const { speed = 1 } = video
  return wordsWithin(words, from - wordOffset, to - wordOffset, speed).map((word) => ({
    ...word,
    startTicks: Math.round(word.startTicks * speed + wordOffset),
    endTicks: Math.round(word.endTicks * speed + wordOffset),
  }))
}

export function agreesWithTranscript(
  { words, from, to }: Candidate,
  transcript: readonly CaptionWord[],
): boolean {
  return deepEqual(wordsWithin(words, from, to), wordsWithin(transcript, from, to))
}

function wordsWithin(words: readonly CaptionWord[], from: number, to: number, speed = 1) {
  const within: CaptionWord[] = []
  for (const word of words) {
    const start = word.startTicks * speed
    // The start decides: a word that begins inside and runs past the end is kept whole, and one
    // that starts exactly at `to` is left out.
    if (start >= from && start < to) within.push(word)
  }
  return within
}
