import { isWhole, type Placing, type Whole } from './placing.ts'
import { inTurn } from './turns-taken.ts'

const unique = (clips: string[]): string[] => [...new Set(clips)]
const without = (all: string[], some: string[]): string[] =>
  all.filter((each) => !some.includes(each))

/** With some clips right before or behind others; between two, they come after the first of these */
function besideOthers(
  all: string[],
  { to, clips, beside }: Extract<Placing, { beside: string[] }>,
): string[] {
  const left = without(all, clips)
  const places = beside.map((each) => left.indexOf(each)).filter((at) => at >= 0)
  if (places.length === 0) return all
  const at =
    to === 'after' ? Math.max(...places) + 1 : Math.min(...places) + Number(to !== 'before')
  return left.toSpliced(at, 0, ...clips)
}

function swapped(all: string[], [one, other]: string[]): string[] {
  const [at, place] = [all.indexOf(one!), all.indexOf(other!)]
  return at < 0 || place < 0 ? all : all.with(at, other!).with(place, one!)
}

/** All clips as their films tell them, as they stood before or stand now, or by their lengths */
export type Orders = Record<Whole, string[]>

/** Clips in the order that somebody has told: whichever they haven't named stay as they stand. */
export function inSequence(all: string[], placings: Placing[], orders: Orders): string[] {
  const own = placings.map((placing) =>
    'clips' in placing
      ? { ...placing, clips: unique(placing.clips).filter((each) => all.includes(each)) }
      : placing,
  )
  const moved = own.reduce((order, placing) => {
    if (isWhole(placing.to)) return orders[placing.to]
    if (placing.to === 'turned') return order.toReversed()
    if (placing.to === 'alternating') return inTurn(order, placing.groups)
    if (placing.to === 'swapped') return swapped(order, placing.clips)
    return 'beside' in placing ? besideOthers(order, placing) : order
  }, all)
  const atEdge = (edge: 'first' | 'last'): string[] =>
    own.reduce<string[]>((edged, placing) => {
      if (placing.to !== 'first' && placing.to !== 'last') return edged
      const others = without(edged, placing.clips)
      // "The goat, the hail, the bell, no wait, the hail last"
      if (placing.to !== edge) return others
      // "Both rings first, the wide one at the top"
      const isAgain = placing.clips.every((each) => edged.includes(each))
      return isAgain ? [...placing.clips, ...others] : unique([...edged, ...placing.clips])
    }, [])
  const first = atEdge('first')
  const last = without(atEdge('last'), first)
  const order = [...first, ...without(moved, [...first, ...last]), ...last]
  const placeOf = (placing: (typeof own)[number]): number | undefined => {
    if (placing.to === 'place') return placing.place
    if (placing.to === 'beforeLast') return all.length - 1
    if (placing.to === 'middle') return Math.ceil((all.length + 1) / 2)
    if (placing.to !== 'up' && placing.to !== 'down') return undefined
    const steps = placing.to === 'up' ? -placing.steps : placing.steps
    return Math.max(1, order.indexOf(placing.clips[0]!) + 1 + steps)
  }
  const places = own
    .flatMap((placing) => {
      const place = placeOf(placing)
      return place !== undefined && 'clips' in placing ? { place, clips: placing.clips } : []
    })
    .toSorted((one, other) => one.place - other.place)
  return places.reduce(
    (set, { place, clips }) => set.toSpliced(place - 1, 0, ...clips),
    without(
      order,
      places.flatMap(({ clips }) => clips),
    ),
  )
}
