import { tellingStemsIn } from '../../english/words.ts'
import type { Foreseen } from '../../runs/foresight/fitted-plan.ts'
import type { Facts } from '../wish/facts.ts'

/** Whether somebody says all that some words tell: anywhere in the films, or in what a plan would show */
export type WordsSeen = Record<'isSaid' | 'isShown', (words: string) => boolean>

function holderOf(textsOf: () => string[]): (words: string) => boolean {
  let held: Set<string> | undefined
  return (words) => {
    held ??= new Set(textsOf().flatMap(tellingStemsIn))
    return tellingStemsIn(words).every((stem) => held!.has(stem))
  }
}

export function wordsSeen(films: string[], { saidWithin }: Facts, foreseen?: Foreseen): WordsSeen {
  const shown = (foreseen?.moments ?? []).flatMap((each) => [each, ...(each.sequels ?? [])])
  return {
    isSaid: holderOf(() =>
      films.map((mediaId) => saidWithin({ mediaId, startMs: 0, endMs: Infinity })),
    ),
    isShown: holderOf(() =>
      shown.map(({ source, startMs, endMs }) =>
        saidWithin({ mediaId: source.mediaId, startMs, endMs }),
      ),
    ),
  }
}
