/**
 * Writes what is known of marked stories, and what somebody has left of them, into the file that it is given:
 * `packages/request-reader/training/shortening` learns from it.
 */
import { writeFileSync } from 'node:fs'

import { toldOfSentences } from '@kavrix/request-reader'

import { toldStoryOf } from '../../choosing/shorter/told-story.ts'
import { type JudgedStory, judgedStoriesIn, timeOf } from './stories.ts'

/** Nobody fills a length to the second. */
const SPARE = 1.06
/** Each of the longer stories, of which more can go, is learnt from twice. */
const LEARNT = ['learnt.txt', 'longer.txt', 'longer.txt']

/** Some sentences as one number, with a bit for each */
const bitsOf = (kept: number[]): number => kept.reduce((bits, at) => bits + 2 ** at, 0)

/** Of all that fits into a length, somebody would keep one of these. */
function choicesIn({ said, sentences, keeps }: JudgedStory) {
  const ways = Array.from({ length: 2 ** said.length - 1 }, (_, at) => at + 1)
  const times = ways.map((way) =>
    timeOf(
      sentences,
      [...said.keys()].filter((at) => (way >> at) & 1),
    ),
  )
  return keeps.map((good) => {
    const mostMs = Math.max(...good.map((kept) => timeOf(sentences, kept))) * SPARE
    return { fitting: ways.filter((_, at) => times[at]! <= mostMs), good: good.map(bitsOf) }
  })
}

const learnt = LEARNT.flatMap(judgedStoriesIn).map((story) => {
  const told = toldStoryOf(story.said)
  const { known, words } = toldOfSentences(told)
  const links = told.links.map(({ place, earlier, signs }) => {
    const isNeeded = story.needs.get(place)?.includes(earlier) ?? false
    return { place, earlier, signs, isNeeded }
  })
  const numbersOf = (rows: Float32Array[]): number[][] => rows.map((row) => [...row])
  return { known: numbersOf(known), words: numbersOf(words), links, choices: choicesIn(story) }
})
writeFileSync(process.argv[2]!, JSON.stringify(learnt))
