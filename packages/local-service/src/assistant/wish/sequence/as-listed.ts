import { tellingStemsIn, wordsIn } from '../../../english/words.ts'
import type { StandingClip } from './standing-clips.ts'

/** Small words may stand between those that tell it. */
const ROOM = 4

/** Where in a text something is asked for that is known by this name: where most of its words stand together */
function placeSaid(topic: string, said: string[][]): number {
  const stems = [...new Set(tellingStemsIn(topic))]
  const counts = said.map((word, at) => {
    const near = said.slice(at, at + stems.length + ROOM).flat()
    return stems.some((stem) => word.includes(stem))
      ? stems.filter((stem) => near.includes(stem)).length
      : 0
  })
  const most = Math.max(0, ...counts)
  return most * 2 < stems.length || most === 0 ? Infinity : counts.indexOf(most)
}

/** Who lists stories gets them so; what was left to choose comes behind them, as its film tells it. */
export function asListed(standing: StandingClip[], text: string): StandingClip[] {
  const said = wordsIn(text).map(tellingStemsIn)
  const listed = standing.filter(({ story, isBrought }) => story && isBrought)
  const placeOf = ({ story }: StandingClip): number =>
    Math.min(...(story!.topics ?? []).map((topic) => placeSaid(topic, said)), Infinity)
  const inTurn = listed.toSorted((one, other) => {
    const [at, place] = [placeOf(one), placeOf(other)]
    return at === place ? 0 : at - place
  })
  return standing.map((clip) => (listed.includes(clip) ? inTurn.shift()! : clip))
}
