import { readOnce } from '@kavrix/request-reader'

import { shorterStoryOf, shownMsOf, type StorySentence } from './shorter-stories.ts'

/** With every message, a plan tells its stories again. */
const MOST_KEPT = 500
/** Of the whole story: whoever wants it shorter wants to notice that. */
const LEAST_STEP = 0.05

type Said = { text: string; lengthMs: number }
type Left = StorySentence & { place: number }

/** As if nothing had been said between them */
function inTurn(said: (Said & { place: number })[]): Left[] {
  let endMs = 0
  return said.map(({ text, lengthMs, place }) => {
    const startMs = endMs
    endMs += lengthMs
    return { text, place, startMs, endMs, topical: [], isOfAsker: false }
  })
}

function stepsFrom(said: Said[]): number[][] {
  const whole = inTurn(said.map((each, place) => ({ ...each, place })))
  const stepMs = shownMsOf([whole]) * LEAST_STEP
  const steps: number[][] = []
  for (let story = whole; story.length > 0;) {
    const mostMs = shownMsOf([story]) - stepMs
    const shorter = shorterStoryOf(story, { leastMs: 0, bestMs: mostMs, mostMs })?.flat() ?? []
    const left = new Set(shorter.map(({ place }) => place))
    steps.push(story.flatMap(({ place }) => (left.has(place) ? [] : place)))
    story = inTurn([...left].map((place) => ({ ...said[place]!, place })))
  }
  return steps
}

/**
 * How long each sentence of a story stays while that gets shorter step by step, from 0 for what an editor would miss least
 * to 1 for what is left at last
 */
export const stayingIn = readOnce(MOST_KEPT, (said: Said[]): number[] => {
  const steps = stepsFrom(said)
  return said.map(
    (_, place) => steps.findIndex((each) => each.includes(place)) / Math.max(1, steps.length - 1),
  )
})
