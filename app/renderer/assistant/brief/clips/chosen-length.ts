import { type ForeseenResult, placesSaid } from '../../../foundation/api/index.ts'

/** What a clip says of its story, and what it would say if it were a step shorter or longer, or the whole one */
export type LengthStep = 'shorter' | 'longer' | 'whole'

type Place = { at: number; clip?: number; stays: number }

/** Sentences that go together come back together. */
const withStep = (all: Place[], { clip, stays }: Place): number[] =>
  all.flatMap((each) => (each.clip === clip && each.stays === stays ? each.at : []))

/**
 * The places of the sentences that a clip says after such a step; nothing where it can't take that. Of each of the clips that
 * one is put together of, something stays, and none comes back that was taken out as a whole.
 */
export function placesAfter(clip: ForeseenResult, step: LengthStep): number[] | undefined {
  const said = placesSaid(clip)
  const isSaid = ({ at }: Place): boolean => said.includes(at)
  const places = (clip.story?.sentences ?? []).map(({ clip: own, stays = 1 }, at): Place => {
    return { at, clip: own, stays }
  })
  const lasting = new Map<number | undefined, number>()
  for (const each of places.filter(isSaid))
    lasting.set(each.clip, Math.max(each.stays, lasting.get(each.clip) ?? 0))

  if (step === 'shorter') {
    const going = places.filter((each) => isSaid(each) && each.stays < lasting.get(each.clip)!)
    const [first] = going.toSorted((one, other) => one.stays - other.stays)
    const out = first && withStep(going, first)
    return out && said.filter((at) => !out.includes(at))
  }
  const out = places.filter((each) => !isSaid(each) && lasting.has(each.clip))
  const last = out.toSorted((one, other) => one.stays - other.stays).at(-1)
  const back = last && (step === 'whole' ? out.map(({ at }) => at) : withStep(out, last))
  return back && [...said, ...back]
}
