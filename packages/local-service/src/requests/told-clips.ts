import { askedOf } from './asked.ts'

/** What a clip is told by before it is made: its topic, or the part of the film that it shows */
export type ToldClip = { told: string; isPart: boolean }

/** Each clip of a request that tells them apart; none where it doesn't. */
export function clipsToldIn(request: string, count: number): ToldClip[] {
  const { shares = [], places } = askedOf(request, count)
  const clipsOf = (all: { phrase: string; count?: number }[], isPart: boolean): ToldClip[] =>
    all.flatMap(({ phrase, count: own = 1 }) =>
      Array.from({ length: own }, () => ({ told: phrase.replace(/^within /, ''), isPart })),
    )
  const shown = places.filter(({ isOut }) => !isOut)
  const told = [clipsOf(shares, false), clipsOf(shown, true)]
  return told.find(({ length }) => length === count) ?? []
}
